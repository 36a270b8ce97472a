#pragma once

#include <memory>

class VAK_CsaSpecification;
class VAK_SsaSpecification;

// The limits of a model's stand-alone memory, for preparing a show without a device; null for other product types. With
// a device at hand, ask the device: a Bront1A1K reports the product type of the Bront1A.
std::unique_ptr<VAK_CsaSpecification> createCsaSpecification(int productType);
// Only for the models that keep files.
std::unique_ptr<VAK_SsaSpecification> createSsaSpecification(int productType);
