import { STORAGE_KEYS } from '../state/storageKeys';

/**
 * Simulates a start of the app on a distribution channel. Loads the module again, because it reads
 * the channel only when it loads.
 */
function startWith(declaredChannel: string, override?: string) {
  localStorage.clear();
  if (override) localStorage.setItem(STORAGE_KEYS.DEV_DISTRIBUTION_CHANNEL, override);
  jest.resetModules();
  jest.doMock('@/platform/distribution', () => ({ appDistributionChannel: declaredChannel }));
  return require('./distribution') as typeof import('./distribution');
}

// Silence `console.warn`, because the state library warns when it is loaded more than once.
beforeEach(() => jest.spyOn(console, 'warn').mockImplementation());

it.each([
  ['overseas', undefined, 'overseas'],
  ['overseas', 'mainland', 'mainland'],
  ['mainland', 'test', 'mainland'],
])(
  'a build for the channel "%s" with the override %p uses "%s"',
  (declared, override, expected) => {
    const { buildDistributionChannel, channelFeatures, distributionChannel } = startWith(
      declared,
      override,
    );
    expect(buildDistributionChannel).toBe(declared);
    expect(distributionChannel).toBe(expected);
    expect(channelFeatures.emailLogin).toBe(expected === 'mainland');
  },
);

it('throws if the build has no channel', () => {
  expect(() => startWith('')).toThrow('Missing or invalid native distribution channel');
});
