/** A piece of HTML that `markup` inserts without escaping. */
export class Markup {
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
  if (value instanceof Markup) return value.html;
  if (Array.isArray(value)) return value.map(toHtml).join('');
  return String(value ?? '').replace(/[&<>"']/g, (character) => HTML_ENTITIES[character]!);
}

/** Builds HTML from a template string. Escapes all values except instances of `Markup`. */
export const markup = (pieces: TemplateStringsArray, ...values: unknown[]): Markup =>
  new Markup(String.raw({ raw: pieces }, ...values.map(toHtml)));
