/**
 * A path whose inserted parts are encoded, so that an id cannot lead to another path:
 * apiPath`/v1/bot/${botId}`
 */
export const apiPath = (texts: TemplateStringsArray, ...segments: (string | number)[]): string =>
  String.raw({ raw: texts }, ...segments.map(encodeURIComponent));
