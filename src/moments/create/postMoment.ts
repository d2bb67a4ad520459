import { sensorTrack } from '@/core/analytics';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { startSessionWork } from '@/core/events';
import { checkText } from '@/core/moderation';
import { getUserId } from '@/core/profile';
import { checkImage } from '@/core/uploads';
import { MomentImageUnderstandStatus, type MomentItem } from '@/model';
import { createId } from '@/platform/ids';
import { addMoment, keepPost, processImageUnderstanding } from '../store';
import { toUploadable } from '../store/imageUnderstanding';
import { clearDraft, type MomentContent } from './momentDraft';

type PostOutcome = 'posted' | 'text refused' | 'picture refused';

/** Has text and picture checked and puts them into the feed. Rejects when that cannot be done. */
export async function postMoment(draft: MomentContent): Promise<PostOutcome> {
  const { during } = startSessionWork();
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

  const { isApproved } = await during(checkText(content, 'CHAT_INPUT'));
  if (!isApproved) {
    tellRefusal('动态内容包含敏感词');
    return 'text refused';
  }
  if (image) {
    const { success } = await during(checkImage(await toUploadable(image)));
    if (!success) {
      tellRefusal('动态图片包含敏感内容');
      return 'picture refused';
    }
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
    ...(image && { image, imageUnderstandStatus: MomentImageUnderstandStatus.PENDING }),
  };
  addMoment(moment);
  keepPost(moment);
  clearDraft(draft);
  if (image) {
    processImageUnderstanding(id, image).catch(() => logger.warning('图片理解处理失败:', id));
  }
  sensorTrack.click('create_personal_update', {
    content_info: { id, type: 'PERSONAL_UPDATE' },
    ...page,
  });
  return 'posted';
}
