import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { getContacts } from '@/core/state';
import type { MomentItem } from '@/model';
import { createId } from '@/platform/ids';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { findMoment, updateMoment } from '../store';

/** If you change this number, change the error text in `send` as well. */
export const MAX_COMMENT_LENGTH = 2000;

const MODAL_TOAST_OPTIONS = { providerKey: MODAL_TOAST_PROVIDER_KEY };

interface CommentTextOptions {
  moment: MomentItem;
  /** The id of the comment that the user is replying to. */
  replyTo?: string;
  /**
   * Called when the text field can close: after the comment was posted, or if the post has been
   * deleted. Not called if the user has already closed the text field.
   */
  onClose: () => void;
}

/** Holds the text of a new comment, checks it and posts it. */
export function useCommentText({ moment, replyTo, onClose }: CommentTextOptions) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [isSending, setIsSending] = useState(false);
  // A ref, because the user may press the button a second time before the state has changed.
  const isBusy = useRef(false);
  const setSending = (isBusyNow: boolean) => {
    isBusy.current = isBusyNow;
    setIsSending(isBusyNow);
  };
  const begin = useScreenTaskStarter();
  const content = text.trim();

  /** Never rejects. If the comment is refused or cannot be sent, a toast shows the reason. */
  const tryToPost = async () => {
    const signal = getSessionSignal();
    const { isStillCurrent } = begin();
    try {
      const outcome = await postComment(moment, content, replyTo);
      switch (outcome) {
        case 'posted':
          if (isStillCurrent()) onClose();
          toast.success(t(replyTo ? '回复成功' : '评论成功'), { duration: 1000 });
          break;
        case 'refused':
          toast.error(t('评论内容包含敏感词，请修改后重试'), {
            id: 'comment-content-sensitive',
            ...MODAL_TOAST_OPTIONS,
          });
          break;
        case 'momentDeleted':
          // The post no longer exists, so close the text field without a message.
          if (isStillCurrent()) onClose();
          break;
      }
    } catch (error) {
      if (!signal.aborted) showErrorToast(error, t('发布失败，请重试'), MODAL_TOAST_OPTIONS);
    }
  };

  const send = async () => {
    if (!content || isBusy.current) return;
    if (content.length > MAX_COMMENT_LENGTH) {
      toast.error(t('已超过字数上限（2000字），请删除后重试'), MODAL_TOAST_OPTIONS);
      return;
    }
    setSending(true);
    try {
      await tryToPost();
    } finally {
      setSending(false);
    }
  };

  return {
    text,
    canSend: content.length > 0 && !isSending,
    isSending,
    /** Ignores changes while the text is being sent. */
    setText: (newText: string) => {
      if (!isBusy.current) setText(newText);
    },
    send,
  };
}

type CommentOutcome =
  | 'posted'
  /** The moderation has rejected the text. */
  | 'refused'
  /** The post was deleted while the text was being checked. */
  | 'momentDeleted';

/** Checks a comment and adds it to the moment. Rejects if the text cannot be checked. */
async function postComment(
  { id: momentId, userId: authorId }: MomentItem,
  content: string,
  replyTo?: string,
): Promise<CommentOutcome> {
  const signal = getSessionSignal();
  const author = getContacts().find(({ id }) => id === authorId);
  sensorTrack.click('comment_personal_update', {
    content_info: { id: momentId, type: 'PERSONAL_UPDATE', time: String(Date.now()) },
    page_info: { id: author?.id ?? '', title: author?.name ?? '' },
  });
  const { isApproved } = await rejectIfAborted(signal, checkText(content, 'CHAT_INPUT'));
  if (!isApproved) return 'refused';

  const userId = getUserId();
  if (!userId || !findMoment(momentId)) return 'momentDeleted';
  const comment = { id: createId(), userId, content, createdAt: getServerTime(), replyTo };
  updateMoment(momentId, ({ comments = [] }) => ({ comments: [...comments, comment] }));
  return 'posted';
}
