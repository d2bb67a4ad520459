interface Part {
  status: 200 | 206 | 416;
  content: Buffer;
  headers: Record<string, string>;
}

/**
 * A file whole, or the part that a "Range" header asks for: some players take sound only in
 * parts. Several parts at once are nobody's need, and the whole file is a right answer to them.
 */
export function cutRange(content: Buffer, header: string | undefined): Part {
  const size = content.length;
  const whole: Part = { status: 200, content, headers: { 'accept-ranges': 'bytes' } };
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? [];
  if (!first && !last) return whole;

  // "-500" means the last 500 bytes.
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  if (start >= size) {
    const headers = { 'content-range': `bytes */${size}` };
    return { status: 416, content: Buffer.alloc(0), headers };
  }
  if (end < start) return whole;
  return {
    status: 206,
    content: content.subarray(start, end + 1),
    headers: { ...whole.headers, 'content-range': `bytes ${start}-${end}/${size}` },
  };
}
