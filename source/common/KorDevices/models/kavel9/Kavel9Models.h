/*
 * Declares the constant descriptions of three models; their type stays incomplete here.
 */
#pragma once

struct ModelDescription;

namespace Models {

extern const ModelDescription kKavel9A;
extern const ModelDescription kKavel9B;
extern const ModelDescription kKavel9C;

} // namespace Models
