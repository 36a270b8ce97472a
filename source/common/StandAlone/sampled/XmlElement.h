#pragma once

#include <string>

struct _xmlDoc;
struct _xmlNode;

// An element of an XmlDocument, which owns it. Texts are UTF-8.
class XmlElement
{
public:
    XmlElement addChild(const char* name, const std::string& text = {});
    XmlElement setAttribute(const char* name, const std::string& value);
    XmlElement setAttribute(const char* name, long long value) { return setAttribute(name, std::to_string(value)); }

private:
    friend class XmlDocument;
    explicit XmlElement(_xmlNode* node) : node(node) {}

    _xmlNode* node;
};

// A document in the making, on libxml2.
class XmlDocument
{
public:
    explicit XmlDocument(const char* rootName);
    ~XmlDocument();
    XmlDocument(const XmlDocument&) = delete;
    XmlDocument& operator=(const XmlDocument&) = delete;

    XmlElement root() const;
    // Indented.
    std::string toUtf8() const;

private:
    _xmlDoc* document;
};
