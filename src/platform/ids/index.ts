import { getRandomValues } from 'expo-crypto';

/**
 * Returns a new UUID (version 4). Does not use `crypto.randomUUID`, because browsers lack this
 * function on pages over plain HTTP.
 */
export function createId(): string {
  const bytes = getRandomValues(new Uint8Array(16));
  // Set the version and the variant, which the UUID standard requires in these bits.
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  const groups = [
    hex.slice(0, 8),
    hex.slice(8, 12),
    hex.slice(12, 16),
    hex.slice(16, 20),
    hex.slice(20),
  ];
  return groups.join('-');
}
