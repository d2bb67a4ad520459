import { createTaskQueue } from '.';

test('work runs one after another, and a failure affects only its caller', async () => {
  const queue = createTaskQueue();
  const steps: string[] = [];
  const work = (name: string, fails = false) =>
    queue(async () => {
      steps.push(`${name} begins`);
      await Promise.resolve();
      steps.push(`${name} ends`);
      if (fails) throw new Error(name);
      return name;
    });
  const results = await Promise.allSettled([work('first'), work('second', true), work('third')]);
  expect(results.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
  expect(steps.map((step) => step.split(' ')[0])).toEqual([
    'first',
    'first',
    'second',
    'second',
    'third',
    'third',
  ]);
});
