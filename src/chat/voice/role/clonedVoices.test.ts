import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { mockApi } from '@/session/testing';
import type { VoiceProfile } from '../service/voiceApi';
import { clonedVoicesQuery } from './clonedVoiceQueries';
import { deleteVoice } from './clonedVoices';

const profile = (id: string): VoiceProfile => ({ id, voiceId: `voice-${id}`, previewAudioUrl: '' });
const role = (id: string, voiceId: string): Contact => ({
  id,
  name: id,
  serverId: id,
  voice: { voiceId, frequency: 'always', voiceName: 'Fire' },
});
const readVoices = () => getContacts().map(({ voice }) => voice?.voiceId ?? voice?.frequency);
const LIST = [queryKeys.clonedVoices];

beforeEach(() => {
  setContacts(() => [role('A', 'voice-1'), role('B', 'f001'), role('C', 'voice-1')]);
  queryClient.setQueryData(LIST, [profile('1'), profile('2')]);
});

test.each([
  ['the server deletes it', {}],
  ['it was already deleted', { 'DELETE /v1/voice-profiles/1': { status: 404 } }],
  ['the update of a role fails', { 'PUT /v1/bot/A': { status: 500 } }],
])('roles stop using a deleted voice when %s', async (_, answers) => {
  const calls = mockApi(answers);
  await deleteVoice(profile('1'));
  expect(readVoices()).toEqual(['never', 'f001', 'never']);
  expect(calls).toEqual(['DELETE /v1/voice-profiles/1', 'PUT /v1/bot/A', 'PUT /v1/bot/C']);
  expect(queryClient.getQueryData(LIST)).toEqual([profile('2')]);
});

test('roles keep their voice when the server fails to delete it', async () => {
  mockApi({ 'DELETE /v1/voice-profiles/1': { status: 500 } });
  await expect(deleteVoice(profile('1'))).rejects.toBeDefined();
  expect(readVoices()).toEqual(['voice-1', 'f001', 'voice-1']);
});

test('the list of voices ends if the server repeats a page', async () => {
  queryClient.clear();
  const calls = mockApi({
    'GET /v1/voice-profiles': { body: { profiles: [], loadMoreKey: 'next' } },
  });
  await queryClient.fetchQuery(clonedVoicesQuery);
  expect(calls).toHaveLength(2);
});
