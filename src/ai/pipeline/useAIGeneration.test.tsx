import { act, renderHook } from '@testing-library/react-native';
import { useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { Contact, LocalMessage } from '@/model';
import { getAiJson } from '../jobs/completionJob';
import { JobFailedError } from '../jobs/jobErrors';
import { addContact, createUserMessage, toReplyInput } from './testing';
import type { ReplyStatus } from './types';
import { useAIGeneration } from './useAIGeneration';

jest.mock('../jobs/completionJob', () => ({ getAiJson: jest.fn() }));
jest.mock('./stickers/replyStickers', () => ({
  loadStickerCatalogue: jest.fn(),
  getStickersForPrompt: () => [],
  addStickerImages: async (actions: unknown) => actions,
}));

const askModel = jest.mocked(getAiJson);

function useTestChat({ contact }: { contact?: Contact }) {
  const [messages, setMessages] = useState<LocalMessage[]>([createUserMessage('Hi')]);
  const [status, setStatus] = useState<ReplyStatus>('streamed');
  const replies = useAIGeneration({
    ...toReplyInput(contact!, messages),
    stateHandlers: {
      setMessages,
      setStatus,
      showMessage: (message) => setMessages((shown) => [...shown, message]),
      setUnreadMessageIds: () => undefined,
    },
  });
  return { ...replies, messages, status };
}

it('returns why a reply has failed until the error is cleared', async () => {
  const { result } = renderHook(useTestChat, { initialProps: { contact: addContact() } });
  const trackView = jest.spyOn(sensorTrack, 'view');
  askModel.mockRejectedValueOnce(new JobFailedError('Out of order'));
  await act(() => result.current.handleGenerate());
  expect(result.current).toMatchObject({
    status: 'error',
    errorMsg: 'Out of order',
    auditErrorMsg: null,
  });
  // Analytics events must contain only the type of the error, because the server's error text may
  // quote the chat.
  expect(JSON.stringify(trackView.mock.calls)).toContain('"content":"JobFailedError"');
  act(() => result.current.clearErrorMsg());
  expect(result.current.errorMsg).toBeNull();
});

it("does not show a late reply in another role's chat", async () => {
  const [first, second] = [addContact(), addContact()];
  const { result, rerender } = renderHook(useTestChat, { initialProps: { contact: first } });
  let say!: (reply: string) => void;
  askModel.mockReturnValueOnce(new Promise((resolve) => (say = resolve)));
  let run!: Promise<unknown>;
  await act(async () => void (run = result.current.handleGenerate()));
  expect(result.current.status).toBe('streaming');

  rerender({ contact: second });
  expect(result.current.status).toBe('streamed');
  await act(async () => {
    say('[{"type":"text","content":"For the first"}]');
    await run;
  });
  expect(result.current.messages).toHaveLength(1);
});
