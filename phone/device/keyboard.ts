import type { Dialogs } from './dialogs';
import type { Layout } from './layout';
import { now, pause } from './node';
import { contains, isInput, SIZE, type View } from './View';
import type { ViewTree } from './ViewTree';

const HEIGHT = 336;
/** Delay between the request to open the keyboard and the first frame of its animation. */
const LATE_MS = 33;
/** Duration of the keyboard's animation, in milliseconds. */
const DURATION = 250;

/** Eases out: starts fast and slows down. */
const ease = (share: number): number => 1 - (1 - share) ** 3;

type Emit = (event: string, payload: unknown) => void;

const withTop = (screenY: number, height: number) => ({
  screenX: 0,
  screenY,
  width: SIZE.width,
  height,
});

/**
 * Simulates the system's keyboard. It opens when a field gets the focus, covers the lower part of
 * the screen, and reports its movement to the app.
 */
export function createKeyboard(
  tree: ViewTree,
  layout: Layout,
  dialogs: Dialogs,
  platform: 'android' | 'ios',
  emit: Emit,
) {
  let focused: View | undefined;
  let isUp = false;
  let height = 0;
  let lastMovementId = 0;
  let leaving = Promise.resolve<void>(undefined);

  const isShown = (view: View): boolean => tree.views().some(({ tag }) => tag === view.tag);

  /** Sends an event to the keyboard library, if the library is mounted. */
  const tell = (type: string, event: object) =>
    tree
      .everything()
      .filter(({ name }) => name === 'KeyboardControllerView')
      .forEach((view) => tree.send(view, type, event));

  function tellPlace({ tag }: View): void {
    const field = tree.find(tag);
    if (!field) return;
    const { x, y, width, height } = layout.frameOf(field);
    const scroller = tree
      .everything()
      .filter(({ name }) => /ScrollView$/.test(name))
      .findLast((view) => contains(view, field));
    tell('topFocusedInputLayoutChanged', {
      target: tag,
      parentScrollViewTarget: scroller?.tag ?? -1,
      layout: { x, y, width, height, absoluteX: x, absoluteY: y },
    });
  }

  async function move(up: boolean, isOtherField = false): Promise<void> {
    const isChange = up !== isUp;
    if (!isChange && !isOtherField) return;
    isUp = up;
    const own = ++lastMovementId;
    const [from, to] = [height, up ? HEIGHT : 0];
    const target = focused?.tag ?? -1;
    const word = up ? 'Show' : 'Hide';
    const event = {
      duration: DURATION,
      easing: 'keyboard',
      isEventFromThisApp: true,
      startCoordinates: withTop(SIZE.height - from, from),
      endCoordinates: withTop(SIZE.height - to, to),
    };
    const state = { height: to, progress: to / HEIGHT, duration: DURATION, target };
    emit(`KeyboardController::keyboardWill${word}`, state);
    if (platform === 'ios') {
      emit(`keyboardWill${word}`, event);
      emit('keyboardWillChangeFrame', event);
    }
    tell('topKeyboardMoveStart', state);
    await pause(LATE_MS);
    for (const begun = now(); own === lastMovementId && now() - begun < DURATION; await pause(8)) {
      height = from + (to - from) * ease((now() - begun) / DURATION);
      tell('topKeyboardMove', { ...state, height, progress: height / HEIGHT });
    }
    if (own !== lastMovementId) return;
    height = to;
    tell('topKeyboardMove', state);
    tell('topKeyboardMoveEnd', state);
    emit(`KeyboardController::keyboardDid${word}`, state);
    // An iPhone sends this event for each newly focused field. On Android, only the keyboard
    // library does.
    if (isChange || platform === 'ios') emit(`keyboardDid${word}`, event);
    if (platform === 'ios') emit('keyboardDidChangeFrame', event);
  }

  function blur(view: View): void {
    if (focused?.tag !== view.tag) return;
    focused = undefined;
    tree.send(view, 'topBlur');
    tree.send(view, 'topEndEditing', { text: view.props.text ?? '' });
    // If another field gets the focus meanwhile, the keyboard stays open.
    leaving = pause(20).then(() => (focused ? undefined : move(false)));
  }

  function focus(view: View): void {
    // The system only gives the keyboard to the window in front.
    if (!isInput(view) || view.props.editable === false || dialogs.isCoveredByModal(view)) return;
    const isOther = focused?.tag !== view.tag;
    if (isOther) {
      if (focused) blur(focused);
      focused = view;
      tree.send(view, 'topFocus');
      tellPlace(view);
    }
    if (!dialogs.isInFront(view)) return;
    if (view.props.showSoftInputOnFocus !== false) void move(true, isOther);
    // Android keeps the previous field's keyboard open.
    else if (platform === 'ios') void move(false);
  }

  const known = new Set<number>();
  /** Focuses new fields with `autoFocus`. */
  function update(): void {
    // A field loses the focus when another screen covers it.
    if (focused && !isShown(focused)) blur(focused);
    for (const view of tree.everything().filter(isInput)) {
      if (known.has(view.tag)) continue;
      known.add(view.tag);
      if (view.props.autoFocus) focus(view);
    }
  }

  return {
    focus,
    blur,
    update,
    /** Closes the keyboard as its own key does. On Android, the field keeps the focus. */
    close: async (): Promise<void> => {
      if (platform === 'android' || !focused) return move(false);
      blur(focused);
      await leaving;
    },
    isUp: () => isUp,
    focused: () => focused && tree.current(focused),
    top: () => (isUp ? SIZE.height - HEIGHT : SIZE.height),
  };
}

export type Keyboard = ReturnType<typeof createKeyboard>;
