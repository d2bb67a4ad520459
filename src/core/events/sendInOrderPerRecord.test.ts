import { sendInOrderPerRecord, abortAllRunningTasksOfSession, AbortedError } from '.';

test('sends the changes of a record in order, without delaying other records or the next user', async () => {
  const sentNames: string[] = [];
  const respondTo: Record<string, () => void> = {};
  const sendChange = (record: string, name: string) =>
    sendInOrderPerRecord(record, () => {
      sentNames.push(name);
      return new Promise<string>((resolve) => (respondTo[name] = () => resolve(name)));
    });
  const flushPromises = () => new Promise(process.nextTick);

  const first = sendChange('profile', 'first');
  const second = sendChange('profile', 'second');
  const other = sendChange('settings', 'other');
  await flushPromises();
  expect(sentNames).toEqual(['first', 'other']);
  respondTo.first!();
  expect(await first).toBe('first');
  await flushPromises();
  expect(sentNames).toEqual(['first', 'other', 'second']);

  const third = sendChange('profile', 'third');
  abortAllRunningTasksOfSession();
  const next = sendChange('profile', 'next user');
  await flushPromises();
  respondTo['next user']!();
  expect(await next).toBe('next user');
  for (const name of ['second', 'other']) respondTo[name]!();
  for (const request of [second, other, third]) {
    await expect(request).rejects.toThrow(AbortedError);
  }
  expect(sentNames).not.toContain('third');
});
