import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { MomentItem } from '@/model';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';
import { sendComment } from './sendComment';

export const MAX_COMMENT_LENGTH = 2000;

const IN_MODAL = { providerKey: MODAL_TOAST };

interface CommentTextInput {
  moment: MomentItem;
  replyTo?: string;
  /** Not called when the field has closed before. */
  onPosted: () => void;
}

/** The words of a comment, from the first one until they stand under the moment. */
export function useCommentText({ moment, replyTo, onPosted }: CommentTextInput) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const [isSending, setIsSending] = useState(false);
  // Two taps can come before the first one is drawn.
  const isBusy = useRef(false);
  const begin = useScreenWork();
  const words = text.trim();

  const post = async () => {
    const signal = getSessionSignal();
    const { isHere } = begin();
    try {
      const outcome = await sendComment(moment, words, replyTo);
      if (outcome === 'refused') {
        const refusal = t('评论内容包含敏感词，请修改后重试');
        toast.error(refusal, { id: 'comment-content-sensitive', ...IN_MODAL });
        return;
      }
      if (isHere()) onPosted();
      if (outcome === 'posted') {
        toast.success(t(replyTo ? '回复成功' : '评论成功'), { duration: 1000 });
      }
    } catch (error) {
      if (!signal.aborted) tellOnce(error, t('发布失败，请重试'), IN_MODAL);
    }
  };

  const send = async () => {
    if (!words || isBusy.current) return;
    if (words.length > MAX_COMMENT_LENGTH) {
      toast.error(t('已超过字数上限（2000字），请删除后重试'), IN_MODAL);
      return;
    }
    isBusy.current = true;
    setIsSending(true);
    await post();
    isBusy.current = false;
    setIsSending(false);
  };

  return {
    text,
    canSend: words.length > 0 && !isSending,
    isSending,
    // What is being checked is what will be posted.
    setText: (next: string) => {
      if (!isBusy.current) setText(next);
    },
    send,
  };
}
