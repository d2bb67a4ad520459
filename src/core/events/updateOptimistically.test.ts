import { updateOptimistically, abortAllRunningTasksOfSession } from '.';

interface Settings {
  a?: string;
  b?: string;
}

type Step =
  /** The user changes these settings. */
  | { change: Settings }
  /** The server accepts the oldest pending request. */
  | 'accept'
  | 'reject'
  /** The server accepts the change, but stores these values instead of the user's values. */
  | { acceptAs: Settings }
  /** The app loads these settings from the server. */
  | { load: Settings }
  | 'sign out';

const flushPromises = () => new Promise(process.nextTick);
const initialSettings: Settings = { a: 'old', b: 'old' };

/**
 * The columns are: name, steps, the settings that are shown at the end, and the result of each
 * change.
 */
test.each<[string, Step[], Settings, unknown[]]>([
  ['shows a change immediately', [{ change: { a: '1' } }], { a: '1', b: 'old' }, ['pending']],
  ['keeps an accepted change', [{ change: { a: '1' } }, 'accept'], { a: '1', b: 'old' }, ['saved']],
  ['reverts a rejected change', [{ change: { a: '1' } }, 'reject'], initialSettings, ['rejected']],
  [
    'shows the value that the server has stored',
    [{ change: { a: '1' } }, { acceptAs: { a: '2' } }],
    { a: '2', b: 'old' },
    ['saved'],
  ],
  [
    'keeps a newer change when an older one is rejected',
    [{ change: { a: '1' } }, { change: { a: '2' } }, 'reject', 'accept'],
    { a: '2', b: 'old' },
    ['superseded', 'saved'],
  ],
  [
    'reverts to an older change that was accepted',
    [{ change: { a: '1' } }, { change: { a: '2' } }, 'accept', 'reject'],
    { a: '1', b: 'old' },
    ['superseded', 'rejected'],
  ],
  [
    'reverts to the initial value after two rejected changes',
    [{ change: { a: '1' } }, { change: { a: '2' } }, 'reject', 'reject'],
    initialSettings,
    ['superseded', 'rejected'],
  ],
  [
    'reverts only the fields without a newer change',
    [{ change: { a: '1', b: '1' } }, { change: { a: '2' } }, 'reject', 'accept'],
    { a: '2', b: 'old' },
    ['rejected', 'saved'],
  ],
  [
    'keeps values that were loaded before the rejection',
    [{ change: { a: '1' } }, { load: { a: 'new' } }, 'reject'],
    { a: 'new' },
    ['rejected'],
  ],
  [
    'reverts a rejected field although the other field has a newer value',
    [{ change: { a: '1', b: '1' } }, { load: { a: 'new', b: '1' } }, 'reject'],
    { a: 'new', b: 'old' },
    ['rejected'],
  ],
  [
    'reverts to values that were loaded between two rejected changes',
    [{ change: { a: '1' } }, { load: { a: 'new' } }, { change: { a: '2' } }, 'reject', 'reject'],
    { a: 'new' },
    ['superseded', 'rejected'],
  ],
  [
    'shows an accepted change again if outdated values were loaded',
    [{ change: { a: '1' } }, { load: initialSettings }, 'accept'],
    { a: '1', b: 'old' },
    ['saved'],
  ],
  [
    'does not change the settings of the next user',
    [
      { change: { a: '1' } },
      { change: { a: '2' } },
      'sign out',
      { load: { a: 'other' } },
      'reject',
    ],
    { a: 'other' },
    ['ended', 'ended'],
  ],
])('%s', async (_, steps, expectedSettings, expectedResults) => {
  let shownSettings = initialSettings;
  const pendingRequests: { accept(stored?: Settings): void; reject(): void }[] = [];
  const send = () =>
    new Promise<Settings | void>((resolve, reject) =>
      pendingRequests.push({ accept: resolve, reject: () => reject(new Error('rejected')) }),
    );
  const results: unknown[] = [];

  for (const step of steps) {
    if (step === 'sign out') abortAllRunningTasksOfSession();
    else if (step === 'accept') pendingRequests.shift()!.accept();
    else if (step === 'reject') pendingRequests.shift()!.reject();
    else if ('acceptAs' in step) pendingRequests.shift()!.accept(step.acceptAs);
    else if ('load' in step) shownSettings = step.load;
    else {
      const index = results.push('pending') - 1;
      void updateOptimistically<Settings>('settings', step.change, {
        read: () => shownSettings,
        show: (fields) => {
          shownSettings = { ...shownSettings, ...fields };
        },
        send,
      })
        .catch((error: Error) => error.message)
        .then((result) => (results[index] = result));
    }
    await flushPromises();
  }
  expect(shownSettings).toEqual(expectedSettings);
  expect(results).toEqual(expectedResults);

  // End the pending requests. Otherwise, they would delay the requests of the next test.
  while (pendingRequests.length > 0) {
    pendingRequests.shift()!.accept();
    await flushPromises();
  }
});
