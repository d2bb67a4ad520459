/** A piece of HTML that `buildSafeHtml` inserts without escaping. */
export class SafeHtml {
  constructor(readonly html: string) {}
}

const HTML_ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#039;',
};

function toHtml(value: unknown): string {
  if (value instanceof SafeHtml) return value.html;
  if (Array.isArray(value)) return value.map(toHtml).join('');
  return String(value ?? '').replace(/[&<>"']/g, (character) => HTML_ENTITIES[character]!);
}

/** Builds HTML from a template string. Escapes all values except instances of `SafeHtml`. */
export const buildSafeHtml = (pieces: TemplateStringsArray, ...values: unknown[]): SafeHtml =>
  new SafeHtml(String.raw({ raw: pieces }, ...values.map(toHtml)));
