// The text files from which Anki imports notes.

/** A value as a field, or a part of one, shows it. */
export const ankiField = (value: unknown): string =>
  String(value ?? '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('\t', ' ')
    .replace(/\r\n?|\n/g, '<br>')

/** Anki takes a line that begins with "#" for a comment, and a field with a quote for a quoted one. */
const quoted = (field: string) => (/^["#]/.test(field) ? `"${field.replaceAll('"', '""')}"` : field)

/** What its import dialog would ask for otherwise. A note type that isn't there changes nothing. */
const HEAD = [
  '#separator:tab',
  '#html:true',
  '#notetype:Basic',
  '#columns:Front\tBack',
  '#tags:Tavolin',
]

/** Each note has a front and a back. */
export const ankiFile = (notes: readonly (readonly [string, string])[]): string =>
  [...HEAD, ...notes.map(fields => fields.map(quoted).join('\t'))].join('\n')
