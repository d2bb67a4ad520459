import { apiClient } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { parsePromptEvaluationCase } from '../cases/parsePromptEvaluationCase';
import { runPromptEvaluationCases } from './runPromptEvaluationCases';

const RESPONSE = '[{"type":"text","content":"hi"}]';
const NO_ACTION_ERROR = '沒有有效的 message action';

const post = jest.spyOn(apiClient, 'post');
const get = jest.spyOn(apiClient, 'get');

beforeEach(() => {
  jest.spyOn(logger, 'error').mockImplementation(() => undefined);
  jest.useFakeTimers();
  post.mockReset().mockResolvedValue({ id: 'job' });
  get.mockReset().mockResolvedValue({ status: 'completed', completion: RESPONSE });
});
afterEach(() => jest.useRealTimers());

const createUserMessages = (...contents: string[]) =>
  contents.map((content) => ({ role: 'user', content }));

const createCase = (settings: object = {}, fields: object = {}) =>
  parsePromptEvaluationCase({
    id: 'a',
    name: 'A',
    contact: { id: 'role', name: 'Mika' },
    profile: { id: 'me', name: 'Robin' },
    messages: createUserMessages('first', 'second', 'third'),
    settings,
    ...fields,
  });

async function run(...cases: ReturnType<typeof createCase>[]) {
  const onProgress = jest.fn();
  const report = runPromptEvaluationCases(cases, { routingKey: 'mine' }, 'test', onProgress);
  await jest.runAllTimersAsync();
  const { summary, cases: results } = await report;
  return { summary, runs: results.flatMap(({ runs }) => runs), onProgress };
}

const getRequestBodies = () => post.mock.calls.map(([, body]) => body as { messages: unknown[] });

it('sends the request of a real chat with the settings of the case', async () => {
  const transfer = '{"type":"transfer","amount":500,"status":"pending"}';
  const { runs } = await run(
    createCase({ memoryCount: 2, extraContext: 'It rains.' }),
    createCase({ routingKey: 'own' }, { id: 'b', messages: createUserMessages(transfer) }),
  );
  const [first, second] = getRequestBodies();
  expect(first).toMatchObject({ routingKey: 'mine', messages: runs[0]!.request!.messages });
  expect(first!.messages.slice(0, 2)).toEqual([
    { role: 'system', content: runs[0]!.request!.systemPrompt },
    { role: 'system', content: 'It rains.' },
  ]);
  const requestText = JSON.stringify(first!.messages);
  expect(requestText).toContain('second');
  expect(requestText).not.toContain('first');
  expect(second).toMatchObject({ routingKey: 'own', type: 'transfer' });
});

it.each([
  ['is repaired if the case enables that', true, { formatValid: true, repairedResponse: RESPONSE }],
  ['counts as invalid', false, { formatValid: false, validationError: NO_ACTION_ERROR }],
])('a response without an action %s', async (_, repairInvalidResponse, outcome) => {
  get.mockResolvedValueOnce({ status: 'completed', completion: 'Sure!' });
  const { runs } = await run(createCase({ repairInvalidResponse }));
  expect(runs).toEqual([
    expect.objectContaining({
      rawResponse: 'Sure!',
      rawValidationError: NO_ACTION_ERROR,
      repairUsed: repairInvalidResponse,
      ...outcome,
    }),
  ]);
  expect(post).toHaveBeenCalledTimes(repairInvalidResponse ? 2 : 1);
});

it('keeps the invalid response if its repair fails', async () => {
  get.mockResolvedValueOnce({ status: 'completed', completion: 'Sure!' });
  get.mockResolvedValueOnce({ status: 'failed', errMsg: 'The model gave up.' });
  const { runs } = await run(createCase({ repairInvalidResponse: true }));
  expect(runs).toEqual([
    expect.objectContaining({
      formatValid: false,
      rawResponse: 'Sure!',
      repairUsed: true,
      error: 'The model gave up.',
    }),
  ]);
});

it('continues after a failed run', async () => {
  get.mockResolvedValueOnce({ status: 'failed', errMsg: 'The model gave up.' });
  const broken = createCase({ isAsyncTurn: true }, { id: 'b', moments: [null] });
  const { summary, runs, onProgress } = await run(createCase({ repeat: 2 }), broken);
  expect(runs).toEqual([
    {
      iteration: 1,
      startedAt: expect.any(String),
      durationMs: expect.any(Number),
      formatValid: false,
      request: expect.anything(),
      repairUsed: false,
      error: 'The model gave up.',
    },
    expect.objectContaining({ iteration: 2, formatValid: true }),
    expect.objectContaining({ iteration: 1, request: undefined, error: expect.any(String) }),
  ]);
  expect(summary).toEqual({
    caseCount: 2,
    runCount: 3,
    formatValidCount: 1,
    formatInvalidCount: 2,
  });
  expect(onProgress.mock.calls.map(([{ completed, total }]) => [completed, total])).toEqual([
    [1, 3],
    [2, 3],
    [3, 3],
  ]);
});
