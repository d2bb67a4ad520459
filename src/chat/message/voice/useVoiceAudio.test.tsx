import { act, renderHook } from '@testing-library/react-native';
import { useState, type ReactNode } from 'react';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { JobFailedError } from '@/ai/jobs/jobErrors';
import { queryClient, queryKeys } from '@/core/query';
import type { LocalMessage, RoleVoiceMessageContent } from '@/model';
import { files } from '@/platform/files';
import { MessageContext, useMessageContext } from '../MessageContext';
import { useVoiceAudio } from './useVoiceAudio';

jest.mock('@/core/analytics', () => ({ sensorTrack: { track: jest.fn() } }));
jest.mock('@/platform/audio', () => ({
  ...jest.requireActual('@/platform/audio/soundPaths'),
  voicePlaybackChannel: {},
}));
jest.mock('@/ai/jobs/audioJobs', () => ({ getAiAudioAsync: jest.fn() }));

const contact = { id: 'c', name: 'Noa', voice: { voiceId: 'f001', frequency: 'always' as const } };

let storedAction: RoleVoiceMessageContent;
function Row({ children }: { children: ReactNode }) {
  const [action, setAction] = useState(storedAction);
  const message = { id: 'm', role: 'assistant', content: JSON.stringify(action) } as LocalMessage;
  return (
    <MessageContext
      value={{
        message,
        contact,
        convertToAudio: async (_id, fields) => setAction((current) => ({ ...current, ...fields })),
      }}
    >
      {children}
    </MessageContext>
  );
}

const mountRow = () =>
  renderHook(
    () => {
      const { message } = useMessageContext();
      return useVoiceAudio(JSON.parse(message.content) as RoleVoiceMessageContent, message.id);
    },
    { wrapper: Row },
  );

/** Waits in several short steps, because React renders only at the end of each `act` call. */
async function waitForJob() {
  for (let step = 0; step < 20; step += 1) {
    await act(() => new Promise<void>((resolve) => setTimeout(resolve, 5)));
  }
}

test('a failed job is only ordered again if the user retries', async () => {
  allowLogs('Failed to speak a message');
  queryClient.setQueryData([queryKeys.assets], { asset: { balance: 100 } });
  const order = jest.mocked(getAiAudioAsync).mockImplementation(async (_text, _voice, options) => {
    options?.onJob?.('job');
    await new Promise((resolve) => setTimeout(resolve, 10));
    options?.onJob?.(undefined);
    throw new JobFailedError('refused');
  });
  storedAction = { type: 'voice_message', content: 'Hi' };
  mountRow().unmount();
  await waitForJob();
  // The user scrolls away and back.
  const { result } = mountRow();
  await waitForJob();
  expect(order).toHaveBeenCalledTimes(1);
  expect(result.current.hasFailed).toBe(true);
  act(() => result.current.retry());
  await waitForJob();
  expect(order).toHaveBeenCalledTimes(2);
  expect(result.current.hasFailed).toBe(true);
  queryClient.clear();
});

test('an error appears if the device cannot read its files', async () => {
  allowLogs('Failed to fetch a sound');
  jest.spyOn(files, 'getInfo').mockRejectedValueOnce(new Error('The disk is broken'));
  storedAction = { type: 'voice_message', content: 'Hi', url: 'file:///a.wav' };
  const { result } = mountRow();
  await waitForJob();
  expect(result.current.hasFailed).toBe(true);
});
