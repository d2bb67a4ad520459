import { showAlert } from '@/platform/alert';
import { mockApi } from '@/session/testing';
import { saveClonedVoice } from './saveClonedVoice';

jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));
jest.mocked(showAlert).mockImplementation((_title, _text, buttons) => buttons?.[0]?.onPress?.());

const clone = { jobId: 'job', voiceId: 'voice', previewUrl: '' };
const CREATE = 'POST /v1/voice-profiles';

test('a voice is saved once, under its last name, if the first response is lost', async () => {
  const profiles: { id: string; voiceId: string; title: string }[] = [];
  let isOnline = false;
  const calls = mockApi({
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    'GET /v1/voice-profiles': () => ({ body: { profiles } }),
    [CREATE]: (data) => {
      if (profiles.length > 0) return { status: 400, body: { message: 'JobNotUsable' } };
      const { title } = JSON.parse(data as string) as { title: string };
      profiles.push({ id: '1', voiceId: 'voice', title });
      return { status: isOnline ? 200 : 0 };
    },
    'PATCH /v1/voice-profiles/1': (data) => {
      Object.assign(profiles[0]!, JSON.parse(data as string));
      return {};
    },
  });
  await expect(saveClonedVoice('Fire', clone)).resolves.toBe(false);
  isOnline = true;
  await expect(saveClonedVoice('Hearth', clone)).resolves.toBe(true);
  expect(profiles).toEqual([{ id: '1', voiceId: 'voice', title: 'Hearth' }]);
  expect(calls.filter((call) => call === CREATE)).toHaveLength(1);

  // The simulated server refuses to save the voice of this job.
  await expect(saveClonedVoice('Ash', { ...clone, jobId: 'other' })).resolves.toBe(false);
});

test('the search for a voice that may be saved ends if the server repeats a page', async () => {
  let isOnline = false;
  const calls = mockApi({
    'POST /v1/ai/text/check': { body: { isApproved: true } },
    'GET /v1/voice-profiles': { body: { profiles: [], loadMoreKey: 'next' } },
    [CREATE]: () => ({ status: isOnline ? 200 : 0 }),
  });
  const otherClone = { ...clone, jobId: 'lost' };
  await expect(saveClonedVoice('Fire', otherClone)).resolves.toBe(false);
  isOnline = true;
  await expect(saveClonedVoice('Fire', otherClone)).resolves.toBe(true);
  expect(calls.filter((call) => call === 'GET /v1/voice-profiles')).toHaveLength(2);
});
