import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { reviewRoleSettings } from './reviewRoleSettings';

jest.mock('expo-router', () => ({ router: {} }));

const CHECK = 'POST /v1/ai/text/check';
const REVIEW = 'POST /v1/ai/content/review';
const track = jest.spyOn(sensorTrack, 'track').mockImplementation();

const role: Contact = {
  id: 'r',
  name: 'Noa',
  aiPersona: 'a bad role, bad at chess',
  creatorName: 'not bad',
  greeting: 'Tea?',
};

/**
 * Mocks a server that reviews the texts of a role. `words` contains the refused words for each kind
 * of text, for example `{ persona: ['bad'] }`. The server also refuses all roles that contain
 * `refusedText`.
 */
function mockServer(words: Record<string, string[]>, refusedText = '#') {
  const reviewedTexts: string[] = [];
  const requests = mockApi({
    [CHECK]: (body) => {
      const { scene } = JSON.parse(String(body)) as { scene: string };
      const hint = words[scene];
      return { body: { isApproved: !hint, hint: hint ?? [] } };
    },
    [REVIEW]: (body) => {
      const { content } = JSON.parse(String(body)) as { content: string };
      reviewedTexts.push(content);
      return { body: { isApproved: !content.includes(refusedText), rejectLabels: [] } };
    },
  });
  return { calls: requests, read: reviewedTexts };
}

const removeWordsFromForm = jest.fn();
const reviewNameAndTexts = (settings = role) =>
  reviewRoleSettings(settings, { isCreate: true, removeWordsFromForm });

beforeEach(() => jest.clearAllMocks());

test('refused words are removed before the content review', async () => {
  const { read: reviewedTexts } = mockServer({ persona: ['bad'] }, 'bad');
  const settings = { ...role, aiPersona: 'a  role,  at chess', creatorName: 'not ' };
  await expect(reviewNameAndTexts()).resolves.toEqual({ approved: true, settings });
  expect(removeWordsFromForm).toHaveBeenCalledWith(['bad']);
  expect(reviewedTexts).toHaveLength(1);
  expect(track).toHaveBeenCalledWith(
    'delete_words',
    expect.objectContaining({ content_info: { content: 'bad' } }),
  );
});

test.each([
  ['a refused name', { nickname: ['Noa'] }, 1],
  ['a name with a word that is refused in the persona', { persona: ['Noa', 'bad'] }, 2],
])('%s must be changed by the user', async (_, words, callCount) => {
  const { calls: requests } = mockServer(words);
  await expect(reviewNameAndTexts()).resolves.toMatchObject({
    approved: false,
    failReason: 'words',
    failedFields: [expect.any(String)],
  });
  expect(requests).toHaveLength(callCount);
  expect(removeWordsFromForm).not.toHaveBeenCalled();
});

test('after a refusal without words, the content review decides', async () => {
  mockServer({ persona: [] });
  await expect(reviewNameAndTexts()).resolves.toEqual({ approved: true, settings: role });
  mockServer({ persona: [] }, 'chess');
  await expect(reviewNameAndTexts()).resolves.toEqual({ approved: false, failReason: 'ai' });
});

test('a failed review does not approve the role', async () => {
  mockApi({ [CHECK]: { body: { isApproved: true } }, [REVIEW]: { status: 503 } });
  await expect(reviewNameAndTexts()).resolves.toEqual({ approved: false, networkError: true });
  expect(toast.error).toHaveBeenCalled();
});
