/*
 * Checks at which times a sent text starts a festival's animation, and when the cached greeting
 * audio is cleared. The fake clock decides which festival is on, and the cache is refilled before
 * each test.
 */
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { triggerMatchingEasterEgg } from './triggerMatchingEasterEgg';
import { getEasterEggAudioUrl, setEasterEggAudioUrl } from './greetingCache';

const CACHE = STORAGE_KEYS.EASTER_EGG_AUDIO_CACHE;

beforeEach(() => {
  jest.useFakeTimers();
  SyncStorage.removeItem(CACHE);
  setEasterEggAudioUrl('spring_festival', 'f001', 'greeting.mp3');
  setEasterEggAudioUrl('spring_festival', 'f002', 'other.mp3');
});
afterEach(() => jest.useRealTimers());

// The end includes its whole last second, so 23:59:59.900 still counts, but 19:59:59.999 is too
// early for a start at 20:00:00. The greeting in simplified characters does not match.
test.each([
  ['2026-02-20T12:00:00', '媽，春節快樂！', 'spring_festival'],
  ['2026-02-20T12:00:00', '春节快乐', undefined],
  ['2026-02-25T23:59:59.900', '春節快樂', 'spring_festival'],
  ['2026-08-18T19:59:59.999', '七夕快樂', undefined],
  ['2026-08-18T20:00:00', '七夕快樂', 'qixi_festival'],
])('at %s the text "%s" starts the animation: %s', (time, text, egg) => {
  // Without a zone, the time is local, like the festival times.
  jest.setSystemTime(new Date(time));
  const onTrigger = jest.fn();
  triggerMatchingEasterEgg(text, onTrigger);
  expect(onTrigger.mock.calls.map(([config]) => config.trackInfo)).toEqual(egg ? [egg] : []);
});

test('the audio cache is cleared when no festival is on', () => {
  jest.setSystemTime(new Date('2026-02-25T23:59:59'));
  triggerMatchingEasterEgg('hello');
  expect(getEasterEggAudioUrl('spring_festival', 'f001')).toBe('greeting.mp3');
  expect(getEasterEggAudioUrl('spring_festival', 'f003')).toBeUndefined();
  jest.setSystemTime(new Date('2026-02-26T00:00:00'));
  triggerMatchingEasterEgg('hello');
  expect(SyncStorage.getItem(CACHE)).toBeNull();
});
