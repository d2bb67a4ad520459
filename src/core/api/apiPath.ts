function encodeSegment(segment: string | number): string {
  // Encoded or not, these two lead out of the path.
  if (segment === '.' || segment === '..') throw new Error('Not a segment of a path');
  return encodeURIComponent(segment);
}

/**
 * A path whose inserted parts are encoded, so that an id cannot lead to another path:
 * apiPath`/v1/bot/${botId}`
 */
export const apiPath = (texts: TemplateStringsArray, ...segments: (string | number)[]): string =>
  String.raw({ raw: texts }, ...segments.map(encodeSegment));
