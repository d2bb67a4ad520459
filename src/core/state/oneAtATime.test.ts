import { abortSession } from '../events';
import { resetAccountAtoms, store } from './accountState';
import { oneAtATime } from './oneAtATime';

test('runs one at a time, also after a failure, and leaves the next user alone', async () => {
  const { isRunningAtom, run } = oneAtATime();
  const ends: ((answer: string) => void)[] = [];
  const work = () => new Promise<string>((resolve) => ends.push(resolve));

  const first = run(work);
  expect(await run(work)).toBeUndefined();
  ends[0]!('paid');
  expect(await first).toBe('paid');
  await expect(run(() => Promise.reject(new Error('refused')))).rejects.toThrow('refused');

  const late = run(work);
  abortSession();
  resetAccountAtoms();
  const own = run(work);
  ends[1]!('late');
  await late;
  expect(store.get(isRunningAtom)).toBe(true);
  ends[2]!('own');
  expect(await own).toBe('own');
});
