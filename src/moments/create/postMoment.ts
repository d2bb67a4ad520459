import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { getImageDimensions } from '@/core/media';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { checkImage, type CheckedImage } from '@/core/uploads';
import { MomentImageUnderstandStatus, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { createId } from '@/platform/ids';
import type { DrawnPicture } from '@/platform/images';
import {
  addMoment,
  forgetMomentPicture,
  keepPost,
  processImageUnderstanding,
  readPictureSize,
  toMomentPictureUri,
  withPictureSize,
} from '../store';
import { isWebAddress } from '../store/keepPicture';
import { clearDraft, type MomentContent } from './momentDraft';

type PostOutcome = 'posted' | 'text refused' | 'picture refused';

/** A phone uploads only what it has, and a moment written again may have its picture in the web. */
async function checkStored(stored: string): Promise<CheckedImage> {
  const uri = toMomentPictureUri(stored) ?? '';
  // What is kept for a moment was drawn anew when it was picked.
  if (!isWebAddress(stored)) return checkImage(uri as DrawnPicture);
  const copy = `${files.cacheDirectory}${createId()}.jpg`;
  try {
    const { status } = await files.download(uri, copy);
    if (status !== 200) throw new Error('The picture could not be downloaded');
    return await checkImage(copy as DrawnPicture);
  } finally {
    files.delete(copy).catch(() => undefined);
  }
}

/** A size that cannot be read here is learned when the picture is shown. */
async function checkPicture(stored: string): Promise<CheckedImage> {
  const checked = await checkStored(stored);
  const measure = () => getImageDimensions(toMomentPictureUri(stored) ?? '');
  const size = readPictureSize(stored) ?? (await measure().catch(() => undefined));
  return size ? { ...checked, imageUrl: withPictureSize(checked.imageUrl, size) } : checked;
}

/** Has text and picture checked and puts them into the feed. Rejects when that cannot be done. */
export async function postMoment(draft: MomentContent): Promise<PostOutcome> {
  const signal = getSessionSignal();
  const id = createId();
  const content = draft.text.trim();
  const { image } = draft;
  const page = {
    event_info: { current_page_name: 'PERSONAL_UPDATE' },
    page_info: { type: image ? '1' : '0' },
  };
  const tellRefusal = (reason: string) =>
    sensorTrack.click('create_personal_update_failed', {
      content_info: { content: reason },
      ...page,
    });

  const { isApproved } = await rejectIfAborted(signal, checkText(content, 'CHAT_INPUT'));
  if (!isApproved) {
    tellRefusal('动态内容包含敏感词');
    return 'text refused';
  }
  const picture = image ? await rejectIfAborted(signal, checkPicture(image)) : undefined;
  if (picture && !picture.success) {
    tellRefusal('动态图片包含敏感内容');
    return 'picture refused';
  }

  const userId = getUserId();
  if (!userId) throw new Error('Nobody is signed in');
  const moment: MomentItem = {
    id,
    userId,
    createdAt: getServerTime(),
    content,
    likes: [],
    comments: [],
    visibility: 'public',
    selectedFriends: [],
    ...(picture && {
      // The check has uploaded it already.
      image: picture.imageUrl,
      imageUnderstandStatus: MomentImageUnderstandStatus.PENDING,
    }),
  };
  addMoment(moment);
  clearDraft(draft);
  if (picture) {
    processImageUnderstanding(id, picture.file).catch(() =>
      logger.warning('图片理解处理失败:', id),
    );
  }
  await rejectIfAborted(signal, keepPost(moment));
  forgetMomentPicture(image);
  sensorTrack.click('create_personal_update', {
    content_info: { id, type: 'PERSONAL_UPDATE' },
    ...page,
  });
  return 'posted';
}
