export interface FormPart {
  content: Buffer;
  /** The file's name on the device that sent the file. Undefined for text fields. */
  fileName?: string;
  type: string;
}

const HEADERS_END = '\r\n\r\n';

/** Decodes quotes and line breaks in names, which browsers send as "%22", "%0D" and "%0A". */
const decodeName = (encodedName: string): string =>
  encodedName.replace(/%(22|0D|0A)/gi, (_, code: string) =>
    String.fromCharCode(Number.parseInt(code, 16)),
  );

/**
 * Parses a multipart form. Node's own parser reads large files byte by byte and would block all
 * other requests meanwhile.
 */
export function parseForm(contentType: string, body: Buffer): Map<string, FormPart> {
  const parts = new Map<string, FormPart>();
  const [, quoted, unquoted] = /boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(contentType) ?? [];
  if (!quoted && !unquoted) return parts;
  // The boundary line separates the parts. Only the first boundary has no line break before it.
  const boundary = Buffer.from(`--${quoted ?? unquoted}`);
  let start = body.indexOf(boundary);
  while (start >= 0) {
    const headersStart = start + boundary.length;
    const headersEnd = body.indexOf(HEADERS_END, headersStart);
    const end = headersEnd < 0 ? -1 : body.indexOf(`\r\n${boundary.toString()}`, headersEnd + 2);
    if (end < 0) break;
    const headers = body.toString('utf8', headersStart, headersEnd);
    const name = /;\s*name="([^"]*)"/i.exec(headers)?.[1];
    const fileName = /;\s*filename="([^"]*)"/i.exec(headers)?.[1];
    if (name !== undefined) {
      parts.set(decodeName(name), {
        content: body.subarray(headersEnd + HEADERS_END.length, end),
        fileName: fileName === undefined ? undefined : decodeName(fileName),
        type: /^content-type:\s*(.+)$/im.exec(headers)?.[1]?.trim() ?? '',
      });
    }
    start = end + 2;
  }
  return parts;
}
