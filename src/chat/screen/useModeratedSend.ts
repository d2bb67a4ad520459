import { useCallback, useEffect, useRef, useState } from 'react';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import type { LocalMessage } from '@/model';
import { createId } from '@/platform/ids';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import type { UseChatResult } from '../session/types';

/** Without a network there is nobody to ask; the message waits with the others. */
async function isAllowed(text: string): Promise<boolean> {
  if (!(await isConnected())) return true;
  const { isApproved } = await checkText(text, 'CHAT_INPUT');
  if (!isApproved) toast.error(i18n.t('内容包含敏感词，请修改后重试'));
  return isApproved;
}

const toOutgoing = (content: string): LocalMessage => ({
  id: createId(),
  role: 'user',
  content,
  createdAt: Date.now(),
  syncStatus: 'local',
});

/**
 * Sends what passes moderation. The words show at once: `outgoing` holds those whose check still
 * runs. The answer says whether they were sent.
 */
export function useModeratedSend(submit: UseChatResult['handleSubmit']) {
  const [outgoing, setOutgoing] = useState<LocalMessage[]>([]);
  const lastTurn = useRef<Promise<unknown>>(Promise.resolve());
  const newestSubmit = useRef(submit);
  useEffect(() => {
    newestSubmit.current = submit;
  });

  const send = useCallback((content: string, balance?: number): Promise<boolean> => {
    const message = toOutgoing(content);
    setOutgoing((messages) => [...messages, message]);

    const previousTurn = lastTurn.current;
    const turn = async () => {
      try {
        const allowed = await isAllowed(content);
        // A quick check must not let a message overtake the one before it.
        await previousTurn;
        return allowed && newestSubmit.current(content, balance) !== undefined;
      } catch {
        // The API client has told the user why the check failed.
        return false;
      } finally {
        setOutgoing((messages) => messages.filter((shown) => shown !== message));
      }
    };
    const result = turn();
    lastTurn.current = result;
    return result;
  }, []);

  return { send, outgoing };
}
