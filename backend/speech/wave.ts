const headerSize = 44;

/** Samples from -1 to 1 as a sound file: one channel, 16 bits. */
export function toWave(samples: Float32Array, rate: number): Buffer {
  const wave = Buffer.alloc(headerSize + samples.length * 2);
  wave.write('RIFF', 0);
  wave.writeUInt32LE(wave.length - 8, 4);
  wave.write('WAVEfmt ', 8);
  wave.writeUInt32LE(16, 16);
  wave.writeUInt16LE(1, 20);
  wave.writeUInt16LE(1, 22);
  wave.writeUInt32LE(rate, 24);
  wave.writeUInt32LE(rate * 2, 28);
  wave.writeUInt16LE(2, 32);
  wave.writeUInt16LE(16, 34);
  wave.write('data', 36);
  wave.writeUInt32LE(samples.length * 2, 40);
  samples.forEach((sample, index) =>
    wave.writeInt16LE(Math.round(sample * 32_767), headerSize + index * 2),
  );
  return wave;
}

export const isWave = (sound: Buffer): boolean =>
  sound.length > headerSize &&
  sound.toString('latin1', 0, 4) === 'RIFF' &&
  sound.toString('latin1', 8, 16) === 'WAVEfmt ';

/** In seconds. Servers that send while they speak leave the sizes in the header open. */
export const getWaveLength = (wave: Buffer): number =>
  (wave.length - headerSize) / wave.readUInt32LE(28);
