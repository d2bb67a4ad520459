import { pickImages, releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { isIos } from '../app';
import { OutlivedError, startSessionWork, type SessionWork } from '../events';
import { i18n } from '../i18n';
import { NOT_A_PICTURE, redrawPhoto } from '../media';
import { checkImage } from '../uploads';

const TOAST = { id: 'checkImage' };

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
  { during }: SessionWork,
): Promise<string | null> {
  const say = (kind: 'success' | 'error', text: string) => {
    if (!isOvertaken()) toast[kind](i18n.t(text), TOAST);
  };
  const photo = await during(redrawPhoto(picked).catch(() => undefined));
  if (!photo) {
    say('error', NOT_A_PICTURE);
    return null;
  }
  try {
    const { success, imageUrl } = await checkImage(photo.uri);
    if (success) say('success', '切换成功');
    else say('error', '图片包含敏感内容，请重新选择');
    return success ? imageUrl : null;
  } finally {
    releaseImage(photo.uri);
  }
}

/**
 * Lets the user pick a picture and answers the address of its checked upload: null when it was
 * refused, nothing when none was picked or another one was picked since. When it rejects, the
 * caller puts an error in the place of the toast "checkImage".
 */
export async function pickImg({ aspect, place }: Options = {}): Promise<string | null | undefined> {
  // iPhones do not crop here. What they give is drawn anew, so that it may come as it is.
  const work = startSessionWork();
  const picking = pickImages({ aspect, crop: !isIos, quality: isIos ? 1 : 0.4 });
  const [picture] = await work.during(picking);
  if (!picture) return undefined;

  const isOvertaken = choose(place);
  toast.loading(i18n.t('加载中...'), TOAST);
  try {
    const address = await check(picture.uri, isOvertaken, work);
    return isOvertaken() ? undefined : address;
  } catch (error) {
    if (isOvertaken()) return undefined;
    // Nobody is left to read more.
    if (error instanceof OutlivedError) toast.dismiss(TOAST.id);
    throw error;
  }
}
