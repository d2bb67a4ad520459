import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { askModelServer } from './modelServer';

let answer = '';
const server = createServer((_, response) =>
  response.end(JSON.stringify({ choices: [{ message: { content: answer } }] })),
);
let url: string;
beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
});
afterAll(() => void server.close());

const LIST = '[{"type":"text","content":"a </think> b"}]';
const DECISION = '{"action":"accept","messages":["Thanks!"]}';
const CUT_OFF = '[{"type":"text","action":"waves","content":"a"},{"type":"text","content":"b';

it.each([
  ['<think>\nShe is sad.\n</think>\n\nPoor you!', 'Poor you!'],
  ['She is sad.\n</think>\n\nPoor you!', 'Poor you!'],
  ['<think>She is sad, and', ''],
  [LIST, LIST],
  [`<think>Yes.</think>Here it is:\n\`\`\`json\n${DECISION}\n\`\`\``, DECISION],
  [`Here is my decision: ${DECISION} I hope you like it.`, DECISION],
  [CUT_OFF, CUT_OFF],
  ['Write {"a":1} there.', 'Write {"a":1} there.'],
])('extracts the reply from %j', async (said, completion) => {
  answer = said;
  const result = await askModelServer({ url }, { messages: [] });
  expect(result).toEqual({ status: 'completed', completion });
});
