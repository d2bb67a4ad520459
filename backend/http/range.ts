interface FileResponse {
  status: 200 | 206 | 416;
  content: Buffer;
  headers: Record<string, string>;
}

/**
 * Returns the whole file, or only the part that a "Range" header requests, because some players
 * load sounds in parts. If the header requests several ranges, returns the whole file, which HTTP
 * allows.
 */
export function buildFileResponse(content: Buffer, rangeHeader: string | undefined): FileResponse {
  const size = content.length;
  const wholeFile: FileResponse = { status: 200, content, headers: { 'accept-ranges': 'bytes' } };
  const [, firstByte, lastByte] = /^bytes=(\d*)-(\d*)$/.exec(rangeHeader ?? '') ?? [];
  if (!firstByte && !lastByte) return wholeFile;

  // "-500" means the last 500 bytes.
  const start = firstByte ? Number(firstByte) : Math.max(0, size - Number(lastByte));
  const end = firstByte && lastByte ? Math.min(Number(lastByte), size - 1) : size - 1;
  if (start >= size) {
    const headers = { 'content-range': `bytes */${size}` };
    return { status: 416, content: Buffer.alloc(0), headers };
  }
  if (end < start) return wholeFile;
  return {
    status: 206,
    content: content.subarray(start, end + 1),
    headers: { ...wholeFile.headers, 'content-range': `bytes ${start}-${end}/${size}` },
  };
}
