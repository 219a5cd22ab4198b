#!/bin/sh
# Makes the sample books from story.md. Needs Debian's pandoc and calibre.
set -e
cd "$(dirname "$0")"
for format in epub fb2 docx odt rtf html; do
  pandoc --standalone -M document-css=false story.md -o "story.$format"
done
ebook-convert story.epub story.azw3 > /dev/null
ebook-convert story.epub story.mobi --no-inline-toc > /dev/null
