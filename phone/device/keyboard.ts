import type { SimulatedModals } from './modals';
import type { Layout } from './layout';
import { now, pause } from './node';
import { containsView, isInputView, SCREEN_SIZE, type SimulatedView } from './SimulatedView';
import type { ViewTree } from './ViewTree';

const KEYBOARD_HEIGHT = 336;
/** Milliseconds between the request to open the keyboard and the first frame of its animation. */
const OPENING_DELAY_MS = 33;
const ANIMATION_DURATION_MS = 250;

const easeOut = (progress: number): number => 1 - (1 - progress) ** 3;

type EmitEvent = (event: string, payload: unknown) => void;

const createKeyboardFrame = (screenY: number, height: number) => ({
  screenX: 0,
  screenY,
  width: SCREEN_SIZE.width,
  height,
});

/**
 * Simulates the system's keyboard. The keyboard opens when a field gets the focus, covers the lower
 * part of the screen, and reports its movement to the app.
 */
export function simulateKeyboard(
  tree: ViewTree,
  layout: Layout,
  dialogs: SimulatedModals,
  platform: 'android' | 'ios',
  emit: EmitEvent,
) {
  let focused: SimulatedView | undefined;
  let isOpen = false;
  let height = 0;
  let lastMovementId = 0;
  let closing = Promise.resolve<void>(undefined);

  const isShown = (view: SimulatedView): boolean =>
    tree.getVisibleViews().some(({ tag }) => tag === view.tag);

  /** Sends an event to the keyboard library, if the library is mounted. */
  const sendToLibrary = (type: string, event: object) =>
    tree
      .getAllViews()
      .filter(({ name }) => name === 'KeyboardControllerView')
      .forEach((view) => tree.sendEvent(view, type, event));

  function sendFieldLayout({ tag }: SimulatedView): void {
    const field = tree.find(tag);
    if (!field) return;
    const { x, y, width, height } = layout.frameOf(field);
    const scroller = tree
      .getAllViews()
      .filter(({ name }) => /ScrollView$/.test(name))
      .findLast((view) => containsView(view, field));
    sendToLibrary('topFocusedInputLayoutChanged', {
      target: tag,
      parentScrollViewTarget: scroller?.tag ?? -1,
      layout: { x, y, width, height, absoluteX: x, absoluteY: y },
    });
  }

  async function move(opens: boolean, isOtherField = false): Promise<void> {
    const isChange = opens !== isOpen;
    if (!isChange && !isOtherField) return;
    isOpen = opens;
    const movementId = ++lastMovementId;
    const [from, to] = [height, opens ? KEYBOARD_HEIGHT : 0];
    const target = focused?.tag ?? -1;
    const verb = opens ? 'Show' : 'Hide';
    const event = {
      duration: ANIMATION_DURATION_MS,
      easing: 'keyboard',
      isEventFromThisApp: true,
      startCoordinates: createKeyboardFrame(SCREEN_SIZE.height - from, from),
      endCoordinates: createKeyboardFrame(SCREEN_SIZE.height - to, to),
    };
    const state = {
      height: to,
      progress: to / KEYBOARD_HEIGHT,
      duration: ANIMATION_DURATION_MS,
      target,
    };
    emit(`KeyboardController::keyboardWill${verb}`, state);
    if (platform === 'ios') {
      emit(`keyboardWill${verb}`, event);
      emit('keyboardWillChangeFrame', event);
    }
    sendToLibrary('topKeyboardMoveStart', state);
    await pause(OPENING_DELAY_MS);
    for (
      const startTime = now();
      movementId === lastMovementId && now() - startTime < ANIMATION_DURATION_MS;
      await pause(8)
    ) {
      height = from + (to - from) * easeOut((now() - startTime) / ANIMATION_DURATION_MS);
      sendToLibrary('topKeyboardMove', { ...state, height, progress: height / KEYBOARD_HEIGHT });
    }
    if (movementId !== lastMovementId) return;
    height = to;
    sendToLibrary('topKeyboardMove', state);
    sendToLibrary('topKeyboardMoveEnd', state);
    emit(`KeyboardController::keyboardDid${verb}`, state);
    // Android sends this event only when the keyboard opens or closes. An iPhone also sends the
    // event when the focus moves to another field.
    if (isChange || platform === 'ios') emit(`keyboardDid${verb}`, event);
    if (platform === 'ios') emit('keyboardDidChangeFrame', event);
  }

  function blur(view: SimulatedView): void {
    if (focused?.tag !== view.tag) return;
    focused = undefined;
    tree.sendEvent(view, 'topBlur');
    tree.sendEvent(view, 'topEndEditing', { text: view.props.text ?? '' });
    // Wait a moment before closing the keyboard. If another field gets the focus in this time, the
    // keyboard stays open.
    closing = pause(20).then(() => (focused ? undefined : move(false)));
  }

  function focus(view: SimulatedView): void {
    // Ignore fields that cannot be edited or that a modal covers, as the system does.
    if (!isInputView(view) || view.props.editable === false || dialogs.isCoveredByModal(view))
      return;
    const isOther = focused?.tag !== view.tag;
    if (isOther) {
      if (focused) blur(focused);
      focused = view;
      tree.sendEvent(view, 'topFocus');
      sendFieldLayout(view);
    }
    if (!dialogs.isInFront(view)) return;
    if (view.props.showSoftInputOnFocus !== false) void move(true, isOther);
    // The new field needs no keyboard. An iPhone then closes the open keyboard, but Android does
    // not.
    else if (platform === 'ios') void move(false);
  }

  const knownTags = new Set<number>();
  /** Updates the focus after a render. Focuses new fields that have `autoFocus`. */
  function update(): void {
    if (focused && !isShown(focused)) blur(focused);
    for (const view of tree.getAllViews().filter(isInputView)) {
      if (knownTags.has(view.tag)) continue;
      knownTags.add(view.tag);
      if (view.props.autoFocus) focus(view);
    }
  }

  return {
    focus,
    blur,
    update,
    /**
     * Closes the keyboard, as if the user pressed the key that hides it. On Android, the field
     * keeps the focus.
     */
    close: async (): Promise<void> => {
      if (platform === 'android' || !focused) return move(false);
      blur(focused);
      await closing;
    },
    isUp: () => isOpen,
    focused: () => focused && tree.current(focused),
    top: () => (isOpen ? SCREEN_SIZE.height - KEYBOARD_HEIGHT : SCREEN_SIZE.height),
  };
}

export type SimulatedKeyboard = ReturnType<typeof simulateKeyboard>;
