import { requireOptionalNativeModule } from 'expo';

const native = requireOptionalNativeModule<{ isAlbumOpen(): Promise<boolean> }>('OmbrinLatePhoto');

/** How often to check whether the album is open. A photo on the phone arrives within one step. */
const STEP_MS = 500;
/** After this long another photo can be chosen, whether or not the first has arrived. */
const MOST_MS = 60_000;

let isChoosing = false;
let showComing = (): (() => void) => () => undefined;

/** Says how to show that a photo is late, and gives what ends that. */
export const onPhotoComing = (show: typeof showComing): void => {
  showComing = show;
};

/** Opens the album, unless it is open or its photo is still on its way, and answers nothing then. */
export async function chooseOnce<T>(choose: () => Promise<T>): Promise<T | undefined> {
  if (isChoosing) return undefined;
  const choice = choose();
  void follow(choice);
  return choice;
}

/** The album goes at once, and a photo from the cloud comes long after. */
async function follow(choice: Promise<unknown>): Promise<void> {
  const end = choice.then(
    () => true,
    () => true,
  );
  const endsWithin = (ms: number): Promise<boolean> =>
    Promise.race([end, new Promise<boolean>((resolve) => setTimeout(resolve, ms, false))]);

  isChoosing = true;
  let wasOpen = false;
  while (!(await endsWithin(STEP_MS)) && (await native?.isAlbumOpen())) wasOpen = true;
  if (wasOpen && !(await endsWithin(STEP_MS))) {
    const hide = showComing();
    await endsWithin(MOST_MS);
    hide();
  }
  isChoosing = false;
}
