import { pickImages, releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { isIos } from '../app';
import { AbortedError, getSessionSignal, rejectIfAborted } from '../events';
import { i18n } from '../i18n';
import { NOT_A_PICTURE, redrawPhoto } from '../media';
import { checkImage } from '../uploads';

/** Says "loading" from the choice on, until the caller says there what came of it. */
export const PICKING_TOAST = { id: 'checkImage' };

interface Options {
  /** The crop's width to height. */
  aspect?: [number, number];
  /** What the picture is for, such as one role's background. Only its newest choice counts. */
  place?: string;
}

const newestChoices = new Map<string, object>();

/** Notes a choice. The result tells whether there has been a newer one for the same place. */
function choose(place: string | undefined): () => boolean {
  if (place === undefined) return () => false;
  const choice = {};
  newestChoices.set(place, choice);
  return () => newestChoices.get(place) !== choice;
}

async function check(
  picked: string,
  isOvertaken: () => boolean,
  signal: AbortSignal,
): Promise<string | null> {
  const refuse = (reason: string): null => {
    if (!isOvertaken()) toast.error(i18n.t(reason), PICKING_TOAST);
    return null;
  };
  const photo = await rejectIfAborted(
    signal,
    redrawPhoto(picked).catch(() => undefined),
  );
  if (!photo) return refuse(NOT_A_PICTURE);
  try {
    const { success, imageUrl } = await checkImage(photo.uri);
    return success ? imageUrl : refuse('图片包含敏感内容，请重新选择');
  } finally {
    releaseImage(photo.uri);
  }
}

/**
 * Lets the user pick a picture and answers the address of its checked upload: null when it was
 * refused, nothing when none was picked or another one was picked since. An address is not saved yet:
 * the toast "checkImage" goes on saying "loading" until the caller puts in its place what came of it,
 * as it does when this rejects.
 */
export async function pickImg({ aspect, place }: Options = {}): Promise<string | null | undefined> {
  // iPhones do not crop here. What they give is drawn anew, so that it may come as it is.
  const signal = getSessionSignal();
  const picking = pickImages({ aspect, crop: !isIos, quality: 0.4 });
  const [picture] = await rejectIfAborted(signal, picking);
  if (!picture) return undefined;

  const isOvertaken = choose(place);
  toast.loading(i18n.t('加载中...'), PICKING_TOAST);
  try {
    const address = await check(picture.uri, isOvertaken, signal);
    return isOvertaken() ? undefined : address;
  } catch (error) {
    if (isOvertaken()) return undefined;
    // Nobody is left to read more.
    if (error instanceof AbortedError) toast.dismiss(PICKING_TOAST.id);
    throw error;
  }
}
