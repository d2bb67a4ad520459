import {
  getAiImageUnderstandResult,
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  ImageUsage,
  isBusinessError,
  pollResult,
  postAiImageUnderstand,
} from '@/ai';
import { sensorTrack } from '@/core/analytics';
import { readFailure } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { createPerSession, getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { changeMoments, momentsAtom, store } from '@/core/state';
import { QINIU_URLS, type StoredFile } from '@/core/uploads';
import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { toMomentPictureUri } from './keepPicture';

/** The moderation refused the picture. */
const PICTURE_REFUSED = 1205;

const FAILURE_TEXTS = {
  [Status.REJECTED]: '内容暂不符合发布要求，换张图试试吧',
  [Status.FAILED]: '图片发送失败，请重试',
};

/** Ids of moments whose pictures are being described, so that no picture is sent twice. */
const getInWork = createPerSession(() => new Set<string>());

/** Writes to one moment for as long as the session lasts in which the work began. */
function writerOf(id: string): (changes: Partial<MomentItem>) => void {
  const session = getSessionSignal();
  return (changes) =>
    changeMoments(session, (moments) =>
      moments.map((moment) => (moment.id === id ? { ...moment, ...changes } : moment)),
    );
}

const poll = (id: string): Promise<string> =>
  pollResult(getAiImageUnderstandResult, {
    id,
    maxTime: IMAGE_POLL_MAX_TIME,
    interval: IMAGE_POLL_INTERVAL,
  });

const judge = (error: unknown): Status.REJECTED | Status.FAILED =>
  isBusinessError(error) || readFailure(error).code === PICTURE_REFUSED
    ? Status.REJECTED
    : Status.FAILED;

/** Server texts may quote what the user wrote, so that only the kind of a failure is logged. */
const describe = (error: unknown): string =>
  isBusinessError(error) || !(error instanceof Error) ? 'refused' : error.message;

function tellFailure(id: string, status: Status.REJECTED | Status.FAILED): void {
  sensorTrack.click('create_personal_update_failed', {
    content_info: { id, content: i18n.t(FAILURE_TEXTS[status]) },
    event_info: { current_page_name: 'PERSONAL_UPDATE' },
    page_info: { type: '1' },
  });
}

/**
 * Has the uploaded picture of a moment that was just posted described, for the roles to know what
 * it shows. How far that is stands in the moment.
 */
export async function processImageUnderstanding(id: string, file: StoredFile): Promise<string> {
  const signal = getSessionSignal();
  const write = writerOf(id);
  const inWork = getInWork();
  inWork.add(id);
  try {
    write({ imageUnderstandStatus: Status.PENDING });
    const job = await rejectIfAborted(signal, postAiImageUnderstand(file, ImageUsage.Moment));
    if (!job?.id) throw new Error('The description of the picture has no job');
    write({ imageUnderstandId: job.id });
    const imageUnderstandResult = await rejectIfAborted(signal, poll(job.id));
    write({ imageUnderstandResult, imageUnderstandStatus: Status.SUCCESS });
    return imageUnderstandResult;
  } catch (error) {
    // A sign-out is no failure of the picture.
    if (signal.aborted) throw error;
    logger.error('图片理解处理失败:', describe(error));
    const status = judge(error);
    write({ imageUnderstandStatus: status });
    tellFailure(id, status);
    throw error;
  } finally {
    inWork.delete(id);
  }
}

/** The app was closed before the description was asked for. */
async function beginAgain({ id, image = '' }: MomentItem): Promise<void> {
  if (!image.startsWith(QINIU_URLS)) {
    // Earlier versions posted before the picture was uploaded.
    writerOf(id)({ imageUnderstandStatus: Status.FAILED });
    return;
  }
  const file = { key: toMomentPictureUri(image)!.slice(QINIU_URLS.length) };
  // The moment itself says how it ended.
  await processImageUnderstanding(id, file).catch(() => undefined);
}

async function resume(moment: MomentItem): Promise<void> {
  const { id, imageUnderstandId: jobId } = moment;
  if (!jobId) return beginAgain(moment);
  const signal = getSessionSignal();
  const write = writerOf(id);
  const inWork = getInWork();
  inWork.add(id);
  try {
    const imageUnderstandResult = await poll(jobId);
    write({
      imageUnderstandResult,
      imageUnderstandStatus: Status.SUCCESS,
      imageUnderstandId: undefined,
    });
  } catch (error) {
    if (signal.aborted) return;
    logger.error(`图片理解处理失败 (momentId: ${id}):`, describe(error));
    write({ imageUnderstandStatus: judge(error) });
  } finally {
    inWork.delete(id);
  }
}

/** Goes on asking for descriptions that were on their way when the app was closed. */
export async function resumePendingImageUnderstanding(): Promise<void> {
  const waiting = store
    .get(momentsAtom)
    .filter(
      (moment) => moment.imageUnderstandStatus === Status.PENDING && !getInWork().has(moment.id),
    );
  await Promise.all(waiting.map(resume));
}
