import { requireOptionalNativeModule } from 'expo';

const native = requireOptionalNativeModule<{ isAlbumOpen(): boolean }>('OmbrinLatePhoto');

/** Between two looks whether the album is open. */
const STEP_MS = 500;
/** A photo that is on this phone is there before the album has gone from sight. */
const LATE_STEPS = 2;
/** After a minute nobody is kept from choosing another one. */
const MOST_STEPS = 120;

/** The newest choice, and for how many steps the album has been closed. */
let current: { wasOpen: boolean; closedSteps: number } | undefined;
let showComing = (): (() => void) => () => undefined;

/** Says how to show that a photo is late, and gives what ends that. */
export const onPhotoComing = (show: typeof showComing): void => {
  showComing = show;
};

/** The album has gone, and the chosen photo is not there yet. */
export const isPhotoComing = (): boolean =>
  !!current?.wasOpen && current.closedSteps < MOST_STEPS && !native?.isAlbumOpen();

export async function followChoice<T>(choice: Promise<T>): Promise<T> {
  if (!native) return choice;
  const own = { wasOpen: false, closedSteps: 0 };
  current = own;
  let hide = (): void => undefined;
  const steps = setInterval(() => {
    const isOpen = native.isAlbumOpen();
    own.wasOpen ||= isOpen;
    own.closedSteps = isOpen ? 0 : own.closedSteps + 1;
    if (own.wasOpen && own.closedSteps === LATE_STEPS) hide = showComing();
    if (own.closedSteps === MOST_STEPS) clearInterval(steps);
  }, STEP_MS);
  try {
    return await choice;
  } finally {
    clearInterval(steps);
    hide();
    if (current === own) current = undefined;
  }
}
