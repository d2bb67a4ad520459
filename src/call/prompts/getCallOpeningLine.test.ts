import { getAiJson } from '@/ai';
import { logger } from '@/core/diagnostics';
import type { ChatConfig, Contact, UserProfile } from '@/model';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { getCallOpeningLine } from '.';

jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), getAiJson: jest.fn() }));

const askModel = jest.mocked(getAiJson);
const warn = jest.spyOn(logger, 'warning').mockImplementation();
const GREETING = 'Hello! I am glad you called.';
const contact = { id: 'noa', name: 'Noa', languageCode: 'en' } as Contact;
const call = {
  chatId: 'noa',
  contact,
  profile: { id: 'me', name: 'Lin' } as UserProfile,
  config: { routingKey: 'warm' } as ChatConfig,
};

const write = (id: string, content: object) =>
  MessageRepository.insert('noa', {
    id,
    role: 'user',
    createdAt: Date.now(),
    content: JSON.stringify(content),
  });

beforeEach(async () => {
  jest.clearAllMocks();
  await createTestDatabase();
});

it('asks a model for a greeting that fits the chat', async () => {
  await write('m', { type: 'text', content: 'My cat is ill.' });
  askModel.mockResolvedValue('「（sighs）How is your cat?」');
  expect(await getCallOpeningLine(call)).toBe('How is your cat?');
  const [messages, config, type] = askModel.mock.lastCall!;
  expect(messages[0]!.content).toMatch(/Noa.*Lin[^]*必須使用英語/);
  expect(messages[1]!.content).toBe('Lin: My cat is ill.');
  expect([config.routingKey, type]).toEqual(['warm', 'call_opening']);
});

it.each(['Noa: "Hm?"', '"**Noa:** Hm?"', '(picks up) Noa：Hm?'])(
  "removes the role's name from the greeting: %s",
  async (answer) => {
    await write('m', { type: 'text', content: 'Hi' });
    askModel.mockResolvedValue(answer);
    expect(await getCallOpeningLine(call)).toBe('Hm?');
  },
);

it.each(['"', '（'])('stays fast when a model repeats %s', async (odd) => {
  await write('m', { type: 'text', content: 'Hi' });
  askModel.mockResolvedValue(`Hm${odd.repeat(100_000)}?`);
  const start = performance.now();
  await getCallOpeningLine(call);
  expect(performance.now() - start).toBeLessThan(2000);
});

it.each(['', '「」', '“（笑）”'])(
  'uses the default greeting if the model returns %j',
  async (answer) => {
    await write('m', { type: 'text', content: 'Hi' });
    askModel.mockResolvedValue(answer);
    expect(await getCallOpeningLine(call)).toBe(GREETING);
    expect(warn).not.toHaveBeenCalled();
  },
);

it('uses the default greeting without a request for an empty chat, and after a failure', async () => {
  expect(await getCallOpeningLine({ ...call, chatId: undefined })).toBe(GREETING);
  expect(await getCallOpeningLine({ config: call.config })).toBe('你好，我們開始聊天吧。');
  await write('gift', { type: 'gift', message: 'For you' });
  expect(await getCallOpeningLine(call)).toBe(GREETING);
  expect(askModel).not.toHaveBeenCalled();

  await write('m', { type: 'text', content: 'Hi' });
  askModel.mockRejectedValue(new Error('Down'));
  expect(await getCallOpeningLine(call)).toBe(GREETING);
  expect(warn).toHaveBeenCalledWith('[CallOpening] generate failed', expect.any(Error));
});
