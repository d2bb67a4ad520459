/*
 * Turns raw pixels into a complete indexed PNG in memory. The palette step supplies the colours
 * and one index per pixel, and each part then becomes a chunk, joined in the order PNG requires.
 */
import { crc32, deflateSync } from 'node:zlib';
import { reduceColors } from './palette';
import type { Pixels } from './pixels';

const signature = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);

/**
 * The length counts only the content, while the checksum also covers the name.
 */
function chunk(name: string, content: Uint8Array): Buffer {
  const length = Buffer.alloc(4);
  length.writeUInt32BE(content.length);
  const named = Buffer.concat([Buffer.from(name, 'latin1'), content]);
  const check = Buffer.alloc(4);
  check.writeUInt32BE(crc32(named));
  return Buffer.concat([length, named, check]);
}

/**
 * Encodes a PNG with at most 256 colours. `isSmooth` dithers gradients, which makes the file
 * larger.
 */
export function writePng(pixels: Pixels, isSmooth = false): Buffer {
  const { width, height } = pixels;
  const { colors, indexes } = reduceColors(pixels, isSmooth);
  const head = Buffer.alloc(13);
  head.writeUInt32BE(width, 0);
  head.writeUInt32BE(height, 4);
  const [bits, indexed] = [8, 3];
  head.set([bits, indexed], 8);
  // Each row starts with a filter byte, which stays 0 for "no filter". With a width of 3, the
  // second row's filter byte is at 4 and its pixels start at 5.
  const rows = Buffer.alloc((width + 1) * height);
  for (let y = 0; y < height; y++) {
    rows.set(indexes.subarray(y * width, (y + 1) * width), y * (width + 1) + 1);
  }
  return Buffer.concat([
    signature,
    chunk('IHDR', head),
    chunk('PLTE', Buffer.from(colors.flatMap(({ channels }) => channels))),
    chunk('tRNS', Buffer.from(colors.map(({ opacity }) => opacity))),
    chunk('IDAT', deflateSync(rows, { level: 9, memLevel: 9 })),
    chunk('IEND', new Uint8Array()),
  ]);
}
