import assert from 'node:assert/strict';
import { now, pause } from './device/node';
import type { SimulatedPhone } from './device/startPhone';
import type { UnfinishedKeyboardInput } from './device/typing';
import {
  containsPoint,
  containsView,
  getCenter,
  getText,
  isInputView,
  isTextView,
  joinTextsInView,
  SCREEN_SIZE,
  type Point,
  type SimulatedView,
} from './device/SimulatedView';

/**
 * `waitFor` fails after this number of checks, which are at least 30 ms apart. A limit in seconds
 * would be too short on a busy machine.
 */
const MAX_ATTEMPTS = 2000;

type ElementName = string | RegExp;

/**
 * Whether a view is part of a longer text, such as a link. Users can press such a part separately.
 */
const isNestedText = ({ name }: SimulatedView): boolean => name === 'RCTVirtualText';

const isPressable = (view: SimulatedView): boolean =>
  !!(view.props.isPressable || (view.props.accessible && !isTextView(view)));

const getElementNames = (view: SimulatedView): string[] =>
  [
    view.props.accessibilityLabel,
    view.props.placeholder,
    view.props.testID,
    isTextView(view) || isNestedText(view) ? getText(view) : undefined,
  ].filter((name) => typeof name === 'string');

const matchesName = (names: string[], name: ElementName): boolean =>
  names.some((each) => (typeof name === 'string' ? each === name : name.test(each)));

const describeView = (view: SimulatedView): string =>
  `${view.name} ${JSON.stringify(joinTextsInView(view).slice(0, 80) || view.props.accessibilityLabel || '')}`;

/**
 * A simulated user, with methods for what people do on a phone. Elements are found by their text,
 * accessibility label, placeholder or test id.
 */
export class SimulatedUser {
  constructor(
    readonly phone: SimulatedPhone,
    readonly backendUrl: string,
    /** The e-mail address of the user's account. */
    readonly address: string,
  ) {}

  get platform() {
    return this.phone.platform;
  }

  readonly pause = pause;

  /**
   * Finds an element on the screen. Prefers pressable elements. Of several matches, returns the
   * last, which is drawn above earlier matches.
   */
  query(name: ElementName): SimulatedView | undefined {
    const views = this.phone.screen.tree.getVisibleViews();
    const found = views.filter((view) => matchesName(getElementNames(view), name));
    const buttons = found.length > 1 ? views.filter(isPressable) : [];
    return (
      found.findLast((view) => buttons.some((button) => containsView(button, view))) ?? found.at(-1)
    );
  }

  /**
   * Calls `poll` repeatedly until it returns a truthy value, and resolves to that value. Rejects
   * after the last attempt.
   */
  private async waitFor<T>(
    poll: () => T | undefined | false,
    describeFailure: () => string,
  ): Promise<T> {
    for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt += 1) {
      const result = poll();
      if (result) return result;
      await pause(30);
    }
    throw new Error(`${describeFailure()}. The screen shows: ${this.readScreen()}`);
  }

  find(name: ElementName): Promise<SimulatedView> {
    return this.waitFor(
      () => this.query(name),
      () => `${name} is not on the screen`,
    );
  }

  async waitUntilGone(name: ElementName): Promise<void> {
    await this.waitFor(
      () => !this.query(name),
      () => `${name} is still on the screen`,
    );
  }

  readScreen(): string {
    const { title = '', message = '' } = this.phone.alerts.current() ?? {};
    return [this.phone.screen.tree.readScreen(), title, message].filter(Boolean).join(' || ');
  }

  /**
   * Scrolls the list that contains the element until nothing covers the element, so that a press
   * can reach it.
   */
  private scrollIntoView(view: SimulatedView): void {
    const { screen } = this.phone;
    const { x, y } = getCenter(screen.frameOf(view));
    const list = screen.tree
      .getVisibleViews()
      .filter(({ name }) => name.endsWith('ScrollView'))
      .findLast((each) => each.tag !== view.tag && containsView(each, view));
    if (!list) return;
    const listCenter = getCenter(screen.frameOf(list));
    const isReachable = (at: Point) => {
      const target = screen.meet(at);
      return !!target && containsView(list, target);
    };
    if (
      containsPoint({ x: 0, y: 0, ...SCREEN_SIZE }, { x, y }) &&
      (isReachable({ x, y }) || !isReachable(listCenter))
    )
      return;
    const from = screen.getScrollOffset(list);
    screen.scroll(list, { x: from.x + x - listCenter.x, y: from.y + y - listCenter.y });
  }

  /**
   * Returns the view that a press on the element hits, or a message that says why the press cannot
   * reach the element.
   */
  private findTouchTarget(
    name: ElementName,
  ): { target: SimulatedView; x: number; y: number } | string {
    const { screen } = this.phone;
    const view = this.query(name);
    if (!view) return `${name} is not on the screen`;
    if (screen.dialogs.isAnyClosing()) return 'A modal never closes';
    if (screen.hasJustScrolled()) return 'A list never stops moving';
    this.scrollIntoView(view);
    const at = getCenter(screen.frameOf(view));
    if (at.y > screen.keyboard.top()) return `The keyboard covers ${name}`;
    const target = screen.meet(at);
    if (!target) return `${name} is outside of the screen`;
    if (!containsView(view, target) && !containsView(target, view)) {
      return `${describeView(target)} covers ${name}`;
    }
    return { target: isNestedText(view) ? view : target, ...at };
  }

  /**
   * Resolves to the element's position as soon as the element can be pressed and has stopped
   * moving.
   */
  private waitForTouchTarget(
    name: ElementName,
  ): Promise<{ target: SimulatedView; x: number; y: number }> {
    let failure = '';
    let previous = { x: NaN, y: NaN };
    return this.waitFor(
      () => {
        const target = this.findTouchTarget(name);
        if (typeof target === 'string') {
          failure = target;
          return undefined;
        }
        failure = `${name} never stops moving`;
        const hasStopped = target.x === previous.x && target.y === previous.y;
        previous = target;
        return hasStopped ? target : undefined;
      },
      () => failure,
    );
  }

  /**
   * Drags a finger from the middle of an element. Resolves to false if the element does not react
   * to the drag.
   */
  async drag(name: ElementName, distance: { x: number; y: number }): Promise<boolean> {
    const { target, ...from } = await this.waitForTouchTarget(name);
    return this.phone.gestures.draw(target, from, distance);
  }

  /** Drags a finger horizontally. Fails if no gesture recognizer receives the drag. */
  async swipe(name: ElementName, distance: number): Promise<void> {
    assert(await this.drag(name, { x: distance, y: 0 }), `${name} does not react to a swipe`);
  }

  async press(name: ElementName, { hold = 40 } = {}): Promise<void> {
    if (this.pressAlert(name)) return;
    const { target, x, y } = await this.waitForTouchTarget(name);
    const { tree, touch } = this.phone.screen;
    const finger = touch(target, { x, y });
    finger.begin(now());
    await pause(hold);
    finger.end(now());
    // Focus a pressed text field and open the keyboard, because on a phone the system does this,
    // not the app.
    if (isInputView(target) && hold < 500) this.phone.screen.keyboard.focus(tree.current(target));
    await pause(30);
    await this.waitForApp();
  }

  /** Waits until the app has finished reacting to a press and no modal is closing. */
  private async waitForApp(): Promise<void> {
    const { screen, settle } = this.phone;
    await settle();
    if (!screen.dialogs.isAnyClosing()) return;
    await this.waitFor(
      () => !screen.dialogs.isAnyClosing(),
      () => 'A modal never closes',
    );
    await settle();
  }

  /** Presses a button of the system's alert. Returns false if no alert has such a button. */
  private pressAlert(name: ElementName): boolean {
    const button = this.phone.alerts
      .current()
      ?.buttons.find(({ text }) => matchesName([text], name));
    button?.press();
    return !!button;
  }

  longPress = (name: ElementName, time = 700): Promise<void> => this.press(name, { hold: time });

  /** Waits until the field has the focus and the keyboard is open without covering the field. */
  async waitForKeyboard(name: ElementName): Promise<SimulatedView> {
    let failure = '';
    return this.waitFor(
      () => {
        const result = this.findFocusedField(name);
        if (typeof result !== 'string') return result;
        failure = result;
        return undefined;
      },
      () => failure,
    );
  }

  /**
   * Returns the text field if the user can type into it. Otherwise, returns an error message with
   * the reason.
   */
  private findFocusedField(name: ElementName): SimulatedView | string {
    const { frameOf, keyboard } = this.phone.screen;
    const field = this.query(name);
    if (!field) return `${name} is not on the screen`;
    if (!keyboard.isUp()) return `The keyboard does not open for ${name}`;
    if (keyboard.focused()?.tag !== field.tag) return `${name} does not have the focus`;
    const { y, height } = frameOf(field);
    // In a field with several lines, it is enough if the first line is visible.
    const firstLineEnd = y + Math.min(height, 40);
    if (firstLineEnd > keyboard.top()) return `The keyboard covers ${name}`;
    return field;
  }

  /** Replaces the text of a field, and focuses the field first if necessary. */
  async type(name: ElementName, text: string, word?: UnfinishedKeyboardInput): Promise<void> {
    const { screen } = this.phone;
    const field = await this.find(name);
    assert(isInputView(field), `${name} is not a text field but a ${field.name}`);
    const hasKeyboard = screen.keyboard.isUp() && screen.keyboard.focused()?.tag === field.tag;
    if (!hasKeyboard) await this.press(name);
    screen.typing.write(await this.waitForKeyboard(name), text, word);
    await pause(30);
  }

  async readField(name: ElementName): Promise<string> {
    return this.phone.screen.typing.read(await this.find(name));
  }

  /**
   * Presses Android's Back key, which closes the keyboard first. On an iPhone, presses the app's
   * own Back button.
   */
  async back(): Promise<void> {
    const { screen, emit } = this.phone;
    if (this.platform === 'ios') return this.press('Back');
    const dialog = screen.tree.getWindows().findLast(({ name }) => name.endsWith('ModalHostView'));
    if (screen.keyboard.isUp()) await screen.keyboard.close();
    else if (dialog) screen.tree.sendEvent(dialog, 'topRequestClose');
    else emit('hardwareBackPress', null);
    await pause(300);
  }

  async hideKeyboard(): Promise<void> {
    const { keyboard } = this.phone.screen;
    if (keyboard.isUp()) await keyboard.close();
    // An open keyboard moves the screen up. Wait until the screen has moved back down.
    await pause(200);
  }

  /** Opens a deep link of the app and gives the screen a moment to appear. */
  async open(address: string): Promise<void> {
    this.phone.openUrl(`ombrin://${address}`);
    await pause(400);
  }

  async waitForSound(): Promise<void> {
    await this.waitFor(
      () => this.phone.audio.countPlayingSounds() > 0,
      () => 'No sound plays',
    );
  }

  async waitForMicrophone(): Promise<void> {
    await this.waitFor(
      () => this.phone.audio.isMicrophoneOpen(),
      () => 'The microphone does not open',
    );
  }

  async waitForSilence(): Promise<void> {
    await this.waitFor(
      () => this.phone.audio.countPlayingSounds() === 0,
      () => 'A sound keeps playing',
    );
  }
}
