import { readContent, type LocalMessage } from '@/model';

/** Shown as it is, in every interface language. */
const INTERRUPTED = '上傳已中斷，請重試';

/** Images whose upload or recognition ended with the app are failed ones, to be sent again. */
export function normalizeInterruptedImageUploads(messages: readonly LocalMessage[]): {
  updatedMessages: LocalMessage[];
  hasUnfinishedUpload: boolean;
} {
  let hasUnfinishedUpload = false;
  const updatedMessages = messages.map((message) => {
    const action = readContent(message.content);
    const isUnfinished =
      message.role === 'user' &&
      action.type === 'user_image' &&
      (action.status === 'uploading' || action.status === 'recognizing');
    if (!isUnfinished) return message;
    hasUnfinishedUpload = true;
    const content = JSON.stringify({ ...action, status: 'failed', errorMsg: INTERRUPTED });
    return { ...message, content };
  });
  return { updatedMessages, hasUnfinishedUpload };
}
