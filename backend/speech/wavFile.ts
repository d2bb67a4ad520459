const HEADER_BYTES = 44;

/** Creates a WAV file from 16-bit samples of one channel. */
export function createWavFile(samples: Buffer, sampleRate: number): Buffer {
  const header = Buffer.alloc(HEADER_BYTES);
  header.write('RIFF', 0);
  header.writeUInt32LE(HEADER_BYTES - 8 + samples.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(sampleRate, 24);
  header.writeUInt32LE(sampleRate * 2, 28);
  header.writeUInt16LE(2, 32);
  header.writeUInt16LE(16, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}

/** Creates a WAV file from samples between -1 and 1, with one channel and 16 bits. */
export function createWavFileFromFloatSamples(samples: Float32Array, sampleRate: number): Buffer {
  const content = Buffer.alloc(samples.length * 2);
  samples.forEach((sample, index) => content.writeInt16LE(Math.round(sample * 32_767), index * 2));
  return createWavFile(content, sampleRate);
}

/**
 * Corrects the sizes in the header. Servers that stream the sound cannot know the sizes in advance,
 * and some players fail if the sizes are wrong.
 */
export function fixSizesInWavHeader(wavFile: Buffer): Buffer {
  const data = wavFile.indexOf('data', 12, 'latin1');
  const size = wavFile.length - data - 8;
  if (data < 0 || wavFile.readUInt32LE(data + 4) <= size) return wavFile;
  const complete = Buffer.from(wavFile);
  complete.writeUInt32LE(wavFile.length - 8, 4);
  complete.writeUInt32LE(size, data + 4);
  return complete;
}

export const isWavFile = (sound: Buffer): boolean =>
  sound.length > HEADER_BYTES &&
  sound.toString('latin1', 0, 4) === 'RIFF' &&
  sound.toString('latin1', 8, 16) === 'WAVEfmt ';

/**
 * Returns the duration in seconds. Calculates the duration from the file's length, because the
 * sizes in the header of a streamed sound may be wrong.
 */
export const getWavDurationSeconds = (wavFile: Buffer): number =>
  (wavFile.length - HEADER_BYTES) / wavFile.readUInt32LE(28);
