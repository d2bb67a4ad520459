import { changeAtOnce, abortSession } from '.';

interface Switches {
  a?: string;
  b?: string;
}

/** What happens next: a change of the user's, the server's answer to the one in turn, or news. */
type Step = Switches | 'taken' | 'refused' | { answer: Switches } | { read: Switches } | 'sign-out';

const soon = () => new Promise(process.nextTick);
const from: Switches = { a: 'old', b: 'old' };

test.each<[string, Step[], Switches, unknown[]]>([
  ['a change shows at once', [{ a: '1' }], { a: '1', b: 'old' }, []],
  ['what the server takes stays', [{ a: '1' }, 'taken'], { a: '1', b: 'old' }, [true]],
  ['what it refuses goes back', [{ a: '1' }, 'refused'], from, ['refused']],
  [
    'what it makes of it counts',
    [{ a: '1' }, { answer: { a: '2' } }],
    { a: '2', b: 'old' },
    [true],
  ],
  [
    'a refused change does not touch the next one, which is taken',
    [{ a: '1' }, { a: '2' }, 'refused', 'taken'],
    { a: '2', b: 'old' },
    [false, true],
  ],
  [
    'a refused change goes back to the one before, which was taken',
    [{ a: '1' }, { a: '2' }, 'taken', 'refused'],
    { a: '1', b: 'old' },
    [false, 'refused'],
  ],
  [
    'two refused ones go back to what was there before both',
    [{ a: '1' }, { a: '2' }, 'refused', 'refused'],
    from,
    [false, 'refused'],
  ],
  [
    'a field that was changed again meanwhile is left alone',
    [{ a: '1', b: '1' }, { a: '2' }, 'refused', 'taken'],
    { a: '2', b: 'old' },
    ['refused', true],
  ],
  [
    'a refusal leaves what has come from the server since',
    [{ a: '1' }, { read: { a: 'new' } }, 'refused'],
    { a: 'new' },
    ['refused'],
  ],
  [
    'two refused ones go back to what has come from the server between them',
    [{ a: '1' }, { read: { a: 'new' } }, { a: '2' }, 'refused', 'refused'],
    { a: 'new' },
    [false, 'refused'],
  ],
  [
    'a list that was read before the change does not undo it',
    [{ a: '1' }, { read: from }, 'taken'],
    { a: '1', b: 'old' },
    [true],
  ],
  [
    'the next user sees and hears nothing of it',
    [{ a: '1' }, { a: '2' }, 'sign-out', { read: { a: 'other' } }, 'refused'],
    { a: 'other' },
    [false, false],
  ],
])('%s', async (_, steps, shownAtEnd, results) => {
  let shown = from;
  const answers: ((step: Step) => void)[] = [];
  const send = () =>
    new Promise<Switches | void>((resolve, reject) =>
      answers.push((step) => {
        if (step === 'refused') reject(new Error('refused'));
        else resolve(step === 'taken' ? undefined : (step as { answer: Switches }).answer);
      }),
    );
  const heard: unknown[] = [];

  for (const step of steps) {
    if (step === 'sign-out') abortSession();
    else if (step === 'taken' || step === 'refused' || 'answer' in step) answers.shift()!(step);
    else if ('read' in step) shown = step.read;
    else {
      const place = {
        read: () => shown,
        show: (s: Switches) => void (shown = { ...shown, ...s }),
        send,
      };
      const index = heard.push('waits') - 1;
      void changeAtOnce<Switches>('switches', step, place)
        .catch((error: Error) => error.message)
        .then((result) => (heard[index] = result));
    }
    await soon();
  }
  expect(shown).toEqual(shownAtEnd);
  expect(heard.filter((result) => result !== 'waits')).toEqual(results);
  while (answers.length > 0) {
    answers.shift()!('taken');
    await soon();
  }
});
