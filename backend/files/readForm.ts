/** One field of a form. */
export interface FormPart {
  content: Buffer;
  /** For files: their name on the device that sent them. */
  fileName?: string;
  type: string;
}

const HEAD_END = '\r\n\r\n';

/** Decodes quotes and line breaks in names, which browsers send as "%22", "%0D" and "%0A". */
const toName = (written: string): string =>
  written.replace(/%(22|0D|0A)/gi, (_, code: string) =>
    String.fromCharCode(Number.parseInt(code, 16)),
  );

/**
 * Parses a multipart form. Node's own parser reads large files byte by byte and would block all
 * other requests meanwhile.
 */
export function readForm(contentType: string, body: Buffer): Map<string, FormPart> {
  const parts = new Map<string, FormPart>();
  const [, quoted, bare] = /boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(contentType) ?? [];
  if (!quoted && !bare) return parts;
  // The boundary line separates the parts. Only the first one has no line break before it.
  const line = Buffer.from(`--${quoted ?? bare}`);
  let start = body.indexOf(line);
  while (start >= 0) {
    const head = start + line.length;
    const headEnd = body.indexOf(HEAD_END, head);
    const end = headEnd < 0 ? -1 : body.indexOf(`\r\n${line.toString()}`, headEnd + 2);
    if (end < 0) break;
    const headers = body.toString('utf8', head, headEnd);
    const name = /;\s*name="([^"]*)"/i.exec(headers)?.[1];
    const fileName = /;\s*filename="([^"]*)"/i.exec(headers)?.[1];
    if (name !== undefined) {
      parts.set(toName(name), {
        content: body.subarray(headEnd + HEAD_END.length, end),
        fileName: fileName === undefined ? undefined : toName(fileName),
        type: /^content-type:\s*(.+)$/im.exec(headers)?.[1]?.trim() ?? '',
      });
    }
    start = end + 2;
  }
  return parts;
}
