import { useRef, useState, type Dispatch, type SetStateAction } from 'react';
import { useTranslation } from 'react-i18next';
import {
  getRoleRecalledUnlockCost,
  isRoleRecallPeeked,
  isRoleRecallUnlocked,
  markRoleRecallUnlocked,
} from '@/ai';
import { API_TOAST, getShownWords, readFailure } from '@/core/api';
import { useAssets } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { parseRoleRecalledMessageAction, peekRecalledMessageApi, SyncService } from '@/store/sync';
import { useScreenWork, type ScreenWork } from '@/ui/kit';
import { createReporter, type PageRecord } from './reports';

interface PeekInput {
  chatId: string;
  contact?: Contact;
  setMessages: Dispatch<SetStateAction<LocalMessage[]>>;
  page?: PageRecord;
}

/** How a server says that the user has paid for this look before. */
const ALREADY_SEEN = /(already|peeked|已查看|已偷看|重复)/i;

const knowsTheRule = () =>
  SyncStorage.getItem(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND) === 'true';

/** Looks at what the role took back. The first look at each message has its price. */
export function useRecalledMessagePeek({ chatId, contact, setMessages, page }: PeekInput) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const { assets, refetch: refetchAssets } = useAssets({ disableFetch: true });
  const [asked, setAsked] = useState<LocalMessage>();
  const [shown, setShown] = useState<LocalMessage>();
  const [isBusy, setIsBusy] = useState(false);
  /** Messages that are being paid for. */
  const pending = useRef(new Set<string>());
  const report = createReporter(page);
  const dialog = { id: 'view_withdrawn', title: t('抓到一条撤回消息~') };

  const fail = (text: string, id?: string) =>
    // The question covers the toasts of the screen.
    toast.error(t(text), { id, ...(asked && { providerKey: MODAL_TOAST }) });

  function unlock(message: LocalMessage, { isHere }: ScreenWork): void {
    markRoleRecallUnlocked(chatId, message.id);
    setMessages((messages) =>
      messages.map((other) => (other.id === message.id ? { ...other, isPeeked: true } : other)),
    );
    if (isHere()) {
      setAsked(undefined);
      setShown(message);
    }
  }

  /** What was taken back a moment ago may still be on its way there. */
  const isOnServer = async (message: LocalMessage): Promise<boolean> =>
    message.syncStatus === 'synced' || SyncService.syncMessage(chatId, message);

  async function pay(cid: string, message: LocalMessage, work: ScreenWork): Promise<void> {
    const signal = getSessionSignal();
    try {
      if (!(await isOnServer(message))) {
        // It takes the place of what the API client may have said.
        fail('查看失败，请稍后重试', API_TOAST.id);
        return;
      }
      await peekRecalledMessageApi(cid, message.id);
      if (signal.aborted) return;
      unlock(message, work);
      void refetchAssets();
    } catch (error) {
      const { status, message: reason, toast: words } = readFailure(error);
      if (status === 400 && reason && ALREADY_SEEN.test(reason)) {
        // What the API client has said of it turned out to be wrong.
        if (getShownWords(error)) toast.dismiss(API_TOAST.id);
        unlock(message, work);
        void refetchAssets();
      } else if (!reason && !words) {
        // Otherwise the API client has shown what the server said.
        fail('查看失败，请稍后重试');
      }
    }
  }

  async function peek(message: LocalMessage): Promise<void> {
    const balance = assets?.asset.balance;
    // One that is not known yet refuses nothing; the server does.
    if (balance !== undefined && balance < getRoleRecalledUnlockCost()) {
      fail('Pirra余额不足', 'no-pirra-balance');
      void refetchAssets();
      return;
    }
    if (isRoleRecallPeeked(chatId, message)) {
      unlock(message, begin());
      return;
    }
    if (!contact?.cid) {
      fail('当前会话暂不可查看，请稍后重试');
      return;
    }
    if (pending.current.has(message.id)) return;
    pending.current.add(message.id);
    setIsBusy(true);
    await pay(contact.cid, message, begin());
    pending.current.delete(message.id);
    setIsBusy(pending.current.size > 0);
  }

  return {
    isAsking: asked !== undefined,
    /** Nothing else can be done meanwhile: the message must not open over words being written. */
    isBusy,
    title: dialog.title,
    /** The message to show. */
    shown,
    close: () => setShown(undefined),
    async open(message: LocalMessage): Promise<void> {
      if (!parseRoleRecalledMessageAction(message)) return;
      report.click('view_withdrawn_click');
      if (isRoleRecallUnlocked(chatId, message.id)) {
        setShown(message);
      } else if (knowsTheRule()) {
        await peek(message);
      } else {
        setAsked(message);
        report.view('popup_window_view', { content_info: dialog });
      }
    },
    cancel(): void {
      // What is being paid for is about to show.
      if (isBusy) return;
      report.click('popup_window_click', { content_info: { ...dialog, content: 'cancel' } });
      setAsked(undefined);
    },
    async confirm(): Promise<void> {
      if (!asked) return;
      report.click('popup_window_click', { content_info: { ...dialog, content: 'confirm' } });
      SyncStorage.note(STORAGE_KEYS.RECALLED_MESSAGE_RULE_NEVER_REMIND, 'true');
      await peek(asked);
    },
  };
}
