import { getAiJson } from '@/ai';
import { checkText } from '@/core/moderation';
import { formatTranscriptText, getVoiceChatSummary } from './getVoiceChatSummary';

jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), getAiJson: jest.fn() }));
jest.mock('@/core/moderation', () => ({ checkText: jest.fn() }));
jest.mock('@/core/diagnostics', () => ({
  ...jest.requireActual('@/core/diagnostics'),
  logger: { warning: jest.fn() },
}));

const askModel = jest.mocked(getAiJson);
const check = jest.mocked(checkText);
const summarize = (transcript: string) => getVoiceChatSummary(transcript, {}, { routingKey: 'x' });
const approved = { isApproved: true, hint: [] };

beforeEach(() => {
  jest.resetAllMocks();
  check.mockResolvedValue(approved);
  askModel.mockResolvedValue(' They talked. ');
});

it('removes sensitive words from the transcript and the summary', async () => {
  check
    .mockResolvedValueOnce({ isApproved: false, hint: ['bad'] })
    .mockResolvedValueOnce({ isApproved: false, hint: ['talked'] });
  expect(await summarize('a bad day')).toBe('They .');
  expect(askModel.mock.lastCall![0][1]!.content).toBe('a  day');
  check.mockResolvedValue({ isApproved: false, hint: [] });
  expect(await summarize('a day')).toBe('They talked.');
});

it('never rejects', async () => {
  expect(await summarize(' \n')).toBe('');
  expect(check).not.toHaveBeenCalled();
  check.mockRejectedValueOnce(new Error('Down'));
  expect(await summarize('a day')).toBe('They talked.');
  askModel.mockRejectedValueOnce(new Error('Down'));
  expect(await summarize('a day')).toBe('');
  check.mockResolvedValueOnce(approved).mockRejectedValueOnce(new Error('Down'));
  expect(await summarize('a day')).toBe('');
});

it('formats a transcript with the names of the speakers', () => {
  const items = [
    { sender: 'me', text: 'Hi' },
    { sender: 'me', text: '  ' },
    { sender: 'role', text: 'Hello' },
  ];
  expect(formatTranscriptText(items, 'me', 'Lin', 'Mio')).toBe('Lin: Hi\nMio: Hello');
  expect(formatTranscriptText(items, 'me')).toBe('使用者: Hi\n對方: Hello');
});
