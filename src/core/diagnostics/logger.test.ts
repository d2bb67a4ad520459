import { STORAGE_KEYS } from '../state/storageKeys';

/**
 * Simulates a start of the app with this setting. Loads the modules again, because they read the
 * setting only when they load.
 */
function startWith(loggerEnabled: string | null) {
  if (loggerEnabled === null) localStorage.removeItem(STORAGE_KEYS.LOGGER_ENABLED);
  else localStorage.setItem(STORAGE_KEYS.LOGGER_ENABLED, loggerEnabled);
  jest.resetModules();
  const { logger } = require('./logger') as typeof import('./logger');
  const { loggerStore } = require('./loggerStore') as typeof import('./loggerStore');
  const { reportError } = require('./reportError') as typeof import('./reportError');
  return { logger, loggerStore, reportError };
}

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation();
  jest.spyOn(console, 'error').mockImplementation();
  // Hide the state library's warning that it was loaded more than once.
  jest.spyOn(console, 'warn').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

it.each([null, 'false', 'TRUE'])('only prints if the stored setting is %p', (stored) => {
  const { logger, loggerStore } = startWith(stored);
  logger.log('[DB]', 1);
  expect(console.log).toHaveBeenCalledWith('[DB]', 1);
  expect(loggerStore.getSnapshot()).toEqual([]);
});

it('keeps the last 500 calls, and continues their ids after a clear', () => {
  const { logger, loggerStore } = startWith('true');
  for (let i = 1; i <= 501; i += 1) logger.log(i);
  const full = loggerStore.getSnapshot();
  expect(full).toHaveLength(500);
  expect(full[0]!.args).toEqual([2]);

  const listener = jest.fn(() => loggerStore.getSnapshot().length);
  const stop = loggerStore.subscribe(listener);
  logger.clear();
  logger.error('again');
  stop();
  logger.log('unheard');
  expect(listener.mock.results.map((result) => result.value as number)).toEqual([0, 1]);
  expect(loggerStore.getSnapshot()[0]).toMatchObject({ level: 'error', args: ['again'] });
  expect(loggerStore.getSnapshot()[0]!.id).toMatch(/^\d+-502$/);
  expect(full).toHaveLength(500);
});

it('logs the module and the operation of a reported error', () => {
  const { reportError } = startWith(null);
  const error = new Error('boom');
  reportError(error);
  reportError(error, { module: 'Sync', operation: 'upload', chatId: 'c1' });
  expect(jest.mocked(console.error).mock.calls).toEqual([
    ['[App] Error:', error],
    ['[Sync] upload:', error],
  ]);
});
