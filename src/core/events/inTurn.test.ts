import { inTurn, abortSession, AbortedError } from '.';

test('changes of one record follow each other, and hold up neither others nor the next user', async () => {
  const sent: string[] = [];
  const ends: Record<string, () => void> = {};
  const change = (record: string, name: string) =>
    inTurn(record, () => {
      sent.push(name);
      return new Promise<string>((resolve) => (ends[name] = () => resolve(name)));
    });
  const soon = () => new Promise(process.nextTick);

  const first = change('profile', 'first');
  const second = change('profile', 'second');
  const other = change('settings', 'other');
  await soon();
  expect(sent).toEqual(['first', 'other']);
  ends.first!();
  expect(await first).toBe('first');
  await soon();
  expect(sent).toEqual(['first', 'other', 'second']);

  const third = change('profile', 'third');
  abortSession();
  const next = change('profile', 'next user');
  await soon();
  ends['next user']!();
  expect(await next).toBe('next user');
  for (const name of ['second', 'other']) ends[name]!();
  for (const late of [second, other, third]) await expect(late).rejects.toThrow(AbortedError);
  expect(sent).not.toContain('third');
});
