import { act, renderHook } from '@testing-library/react-native';
import { useState, type ReactNode } from 'react';
import { getAiAudioAsync } from '@/ai/jobs/audioJobs';
import { JobFailedError } from '@/ai/jobs/jobErrors';
import { queryClient, queryKeys } from '@/core/query';
import type { LocalMessage, RoleVoiceMessageContent } from '@/model';
import { MessageContext, useMessageContext } from '../MessageContext';
import { useGenerateMissingSpeech } from './voiceAudio';

jest.mock('@/core/analytics', () => ({ sensorTrack: { track: jest.fn() } }));
jest.mock('@/platform/audio', () => ({
  ...jest.requireActual('@/platform/audio/soundFiles'),
  voicePlaybackChannel: {},
}));
jest.mock('@/ai/jobs/audioJobs', () => ({ getAiAudioAsync: jest.fn() }));

const contact = { id: 'c', name: 'Noa', voice: { voiceId: 'f001', frequency: 'always' as const } };

function Row({ children }: { children: ReactNode }) {
  const [action, setAction] = useState<RoleVoiceMessageContent>({
    type: 'voice_message',
    content: 'Hi',
  });
  const message = { id: 'm', role: 'assistant', content: JSON.stringify(action) } as LocalMessage;
  return (
    <MessageContext
      value={{
        message,
        contact,
        editMessage: () => undefined,
        convertToAudio: (_id, fields) => setAction((current) => ({ ...current, ...fields })),
      }}
    >
      {children}
    </MessageContext>
  );
}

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
  const { result } = renderHook(
    () => {
      const { message } = useMessageContext();
      return useGenerateMissingSpeech(
        JSON.parse(message.content) as RoleVoiceMessageContent,
        message.id,
      );
    },
    { wrapper: Row },
  );
  await waitForJob();
  expect(order).toHaveBeenCalledTimes(1);
  expect(result.current.hasFailed).toBe(true);
  act(() => result.current.retry());
  await waitForJob();
  expect(order).toHaveBeenCalledTimes(2);
  expect(result.current.hasFailed).toBe(true);
  queryClient.clear();
});
