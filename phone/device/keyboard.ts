import type { Dialogs } from './dialogs';
import type { Layout } from './layout';
import { now, pause } from './node';
import { contains, isInput, SIZE, type View } from './View';
import type { ViewTree } from './ViewTree';

const HEIGHT = 336;
/** Between the app's wish and the first frame. */
const LATE_MS = 33;
/** How long the keyboard takes to come or go. */
const DURATION = 250;

/** It begins quickly and comes to rest slowly. */
const ease = (share: number): number => 1 - (1 - share) ** 3;

type Emit = (event: string, payload: unknown) => void;

const withTop = (screenY: number, height: number) => ({
  screenX: 0,
  screenY,
  width: SIZE.width,
  height,
});

/** The keyboard comes with the focus of a field, covers the lower part of the screen, and tells of it. */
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
  let change = 0;
  let leaving = Promise.resolve<void>(undefined);

  const isShown = (view: View): boolean => tree.views().some(({ tag }) => tag === view.tag);

  /** Told to the library that moves screens out of the keyboard's way, where it is in use. */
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
    const own = ++change;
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
    for (const begun = now(); own === change && now() - begun < DURATION; await pause(8)) {
      height = from + (to - from) * ease((now() - begun) / DURATION);
      tell('topKeyboardMove', { ...state, height, progress: height / HEIGHT });
    }
    if (own !== change) return;
    height = to;
    tell('topKeyboardMove', state);
    tell('topKeyboardMoveEnd', state);
    emit(`KeyboardController::keyboardDid${word}`, state);
    // An iPhone announces its keyboard anew to each field; on Android only the library does so.
    if (isChange || platform === 'ios') emit(`keyboardDid${word}`, event);
    if (platform === 'ios') emit('keyboardDidChangeFrame', event);
  }

  function blur(view: View): void {
    if (focused?.tag !== view.tag) return;
    focused = undefined;
    tree.send(view, 'topBlur');
    tree.send(view, 'topEndEditing', { text: view.props.text ?? '' });
    // The next field may take the keyboard over.
    leaving = pause(20).then(() => (focused ? undefined : move(false)));
  }

  function focus(view: View): void {
    // The system gives the keyboard to the window in front alone.
    if (!isInput(view) || view.props.editable === false || dialogs.isBehindDialog(view)) return;
    const isOther = focused?.tag !== view.tag;
    if (isOther) {
      if (focused) blur(focused);
      focused = view;
      tree.send(view, 'topFocus');
      tellPlace(view);
    }
    if (!dialogs.isInFront(view)) return;
    if (view.props.showSoftInputOnFocus !== false) void move(true, isOther);
    // Android leaves the one of the field before it open.
    else if (platform === 'ios') void move(false);
  }

  const known = new Set<number>();
  /** Fields that take the focus by themselves as soon as they are there. */
  function update(): void {
    // A screen that another one covers leaves the window, and its field the focus.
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
    /** As a press on the system's own key does it; the field keeps the focus on Android. */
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
