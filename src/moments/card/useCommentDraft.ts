import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { MomentItem } from '@/model';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { postComment } from './postComment';

/** If you change this number, change it in the error text in `send` as well. */
export const MAX_COMMENT_LENGTH = 2000;

const MODAL_TOAST_OPTIONS = { providerKey: MODAL_TOAST_PROVIDER_KEY };

interface CommentDraftOptions {
  moment: MomentItem;
  /** The id of the comment that the user is replying to. */
  replyTo?: string;
  /**
   * Called when the text field can close: after the comment was posted, or if the post has been
   * deleted. Not called if the user has already closed the text field.
   */
  onClose: () => void;
}

export type CommentDraft = ReturnType<typeof useCommentDraft>;

/** Holds the text of a new comment, checks it and posts it. */
export function useCommentDraft({ moment, replyTo, onClose }: CommentDraftOptions) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const [text, setText] = useState('');
  const [isSending, setIsSending] = useState(false);
  // A ref, because a second press may come before the next render, which changes `isSending`.
  const isBusy = useRef(false);
  const content = text.trim();

  /**
   * Posts the comment. If the comment is refused or the request fails, keeps the comment field
   * open. Never rejects.
   */
  const postAndClose = async () => {
    const signal = getSessionSignal();
    const { isStillCurrent } = startScreenTask();
    // The modal's toasts disappear with the modal. If the user has closed the modal in the
    // meantime, show the error toast on the screen below.
    const getToastHost = () => (isStillCurrent() ? MODAL_TOAST_OPTIONS : undefined);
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
            ...getToastHost(),
          });
          break;
        case 'momentDeleted':
          // The user can see that the moment is gone, so show no message.
          if (isStillCurrent()) onClose();
          break;
      }
    } catch (error) {
      if (!signal.aborted) showErrorToast(error, t('发布失败，请重试'), getToastHost());
    }
  };

  const send = async () => {
    if (!content || isBusy.current) return;
    if (content.length > MAX_COMMENT_LENGTH) {
      toast.error(t('已超过字数上限（2000字），请删除后重试'), MODAL_TOAST_OPTIONS);
      return;
    }
    isBusy.current = true;
    setIsSending(true);
    try {
      await postAndClose();
    } finally {
      isBusy.current = false;
      setIsSending(false);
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
