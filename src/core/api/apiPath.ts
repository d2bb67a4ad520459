function encodeSegment(segment: string | number): string {
  // Reject "." and "..": encoding does not change these segments, so the URL would lead to another
  // path.
  if (segment === '.' || segment === '..') throw new Error('Invalid path segment');
  return encodeURIComponent(segment);
}

/**
 * Builds a path with encoded segments, so that an id cannot lead to another path:
 * apiPath`/v1/bot/${botId}`
 */
export const apiPath = (texts: TemplateStringsArray, ...segments: (string | number)[]): string =>
  String.raw({ raw: texts }, ...segments.map(encodeSegment));
