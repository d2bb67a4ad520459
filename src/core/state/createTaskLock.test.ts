import { abortAllRunningTasksOfSession } from '../events';
import { atomStore, clearStateOfSignedOutUser } from './accountState';
import { createTaskLock } from './createTaskLock';

test('runs one task at a time, also after a failure, and starts anew for the next user', async () => {
  const { isRunningAtom, run } = createTaskLock();
  const finishTask: ((result: string) => void)[] = [];
  const task = () => new Promise<string>((resolve) => finishTask.push(resolve));

  const first = run(task);
  expect(await run(task)).toBeUndefined();
  finishTask[0]!('paid');
  expect(await first).toBe('paid');
  await expect(run(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused');

  const taskOfOldUser = run(task);
  abortAllRunningTasksOfSession();
  clearStateOfSignedOutUser();
  const taskOfNewUser = run(task);
  finishTask[1]!('old');
  await taskOfOldUser;
  expect(atomStore.get(isRunningAtom)).toBe(true);
  finishTask[2]!('new');
  expect(await taskOfNewUser).toBe('new');
});
