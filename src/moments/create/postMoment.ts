import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { getImageDimensions } from '@/core/media';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { checkImage, type ImageCheckResult } from '@/core/uploads';
import { MomentImageUnderstandStatus, type MomentItem } from '@/model';
import { files } from '@/platform/files';
import { createId } from '@/platform/ids';
import type { RedrawnImageUri } from '@/platform/images';
import {
  addImageSize,
  addMoment,
  deleteMomentImage,
  getImageSize,
  getMomentImageUri,
  processImageUnderstanding,
  saveLastPostCopy,
} from '../store';
import { isWebUrl } from '../store/momentImages';
import { clearPostedDraft, type MomentDraftContent } from './momentDraft';

/** "textRefused" and "imageRefused" mean that the moderation has rejected the text or the image. */
type PostOutcome = 'posted' | 'textRefused' | 'imageRefused';

/**
 * Uploads an image for moderation. If the user edits a moment again, its image may exist only on
 * the server. Download such an image first, because phones can upload only local files.
 */
async function uploadAndCheck(image: string): Promise<ImageCheckResult> {
  const uri = getMomentImageUri(image) ?? '';
  // The casts are safe, because all images of moments were redrawn when the user chose them.
  if (!isWebUrl(image)) return checkImage(uri as RedrawnImageUri);
  const localCopy = `${files.cacheDirectory}${createId()}.jpg`;
  try {
    const { status } = await files.download(uri, localCopy);
    if (status !== 200) throw new Error('The image could not be downloaded');
    return await checkImage(localCopy as RedrawnImageUri);
  } finally {
    files.delete(localCopy).catch(() => undefined);
  }
}

/** Uploads an image for moderation, and adds its size to the resulting URL. */
async function checkMomentImage(image: string): Promise<ImageCheckResult> {
  const checkedImage = await uploadAndCheck(image);
  let size = getImageSize(image);
  if (!size) {
    // If the size cannot be determined now, it is added when the moment is first displayed.
    size = await getImageDimensions(getMomentImageUri(image) ?? '').catch(() => undefined);
  }
  if (!size) return checkedImage;
  return { ...checkedImage, imageUrl: addImageSize(checkedImage.imageUrl, size) };
}

/**
 * Checks the text and the image of a draft, and adds them to the feed as a moment. Rejects if a
 * check cannot be completed. Deletes the draft only after the moment has been added.
 */
export async function postMoment(draft: MomentDraftContent): Promise<PostOutcome> {
  const signal = getSessionSignal();
  const id = createId();
  const content = draft.text.trim();
  const { image } = draft;
  const pageProperties = {
    event_info: { current_page_name: 'PERSONAL_UPDATE' },
    page_info: { type: image ? '1' : '0' },
  };
  const trackRefusal = (reason: string) =>
    sensorTrack.click('create_personal_update_failed', {
      content_info: { content: reason },
      ...pageProperties,
    });

  const { isApproved } = await rejectIfAborted(signal, checkText(content, 'CHAT_INPUT'));
  if (!isApproved) {
    trackRefusal('动态内容包含敏感词');
    return 'textRefused';
  }
  const checkedImage = image ? await rejectIfAborted(signal, checkMomentImage(image)) : undefined;
  if (checkedImage && !checkedImage.success) {
    trackRefusal('动态图片包含敏感内容');
    return 'imageRefused';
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
  };
  if (checkedImage) {
    moment.image = checkedImage.imageUrl;
    moment.imageUnderstandStatus = MomentImageUnderstandStatus.PENDING;
  }
  addMoment(moment);
  clearPostedDraft(draft);
  if (checkedImage) {
    processImageUnderstanding(id, checkedImage.file).catch(() =>
      logger.warning('图片理解处理失败:', id),
    );
  }
  await rejectIfAborted(signal, saveLastPostCopy(moment));
  // The feed shows the uploaded image, so delete the local file.
  deleteMomentImage(image);
  sensorTrack.click('create_personal_update', {
    content_info: { id, type: 'PERSONAL_UPDATE' },
    ...pageProperties,
  });
  return 'posted';
}
