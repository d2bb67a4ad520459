import assert from 'node:assert/strict';
import { now, pause } from './device/node';
import type { Phone } from './device/startPhone';
import type { Word } from './device/typing';
import {
  centerOf,
  contains,
  isInput,
  isInside,
  isText,
  readAll,
  SIZE,
  textOf,
  type Point,
  type View,
} from './device/View';

/**
 * Max number of attempts to find something on the screen, at least 30 ms apart. Counting attempts
 * instead of time gives a busy machine longer.
 */
const MAX_ATTEMPTS = 2000;

type Name = string | RegExp;

/** Text nested in another text, such as a link. It can be pressed separately. */
const isWord = ({ name }: View): boolean => name === 'RCTVirtualText';

const isPressable = (view: View): boolean =>
  !!(view.props.isPressable || (view.props.accessible && !isText(view)));

const namesOf = (view: View): string[] =>
  [
    view.props.accessibilityLabel,
    view.props.placeholder,
    view.props.testID,
    isText(view) || isWord(view) ? textOf(view) : undefined,
  ].filter((name) => typeof name === 'string');

const fits = (names: string[], name: Name): boolean =>
  names.some((each) => (typeof name === 'string' ? each === name : name.test(each)));

const describe = (view: View): string =>
  `${view.name} ${JSON.stringify(readAll(view).slice(0, 80) || view.props.accessibilityLabel || '')}`;

/**
 * A simulated user, with methods for what people do on a phone. Elements are found by their text,
 * accessibility label, placeholder or test id.
 */
export class User {
  constructor(
    readonly phone: Phone,
    readonly backendUrl: string,
    /** The e-mail address of the account. Each journey has its own. */
    readonly address: string,
  ) {}

  get platform() {
    return this.phone.platform;
  }

  readonly pause = pause;

  /**
   * Finds an element on the screen. Prefers pressable elements, then the last match, which is drawn
   * above earlier ones.
   */
  look(name: Name): View | undefined {
    const views = this.phone.screen.tree.views();
    const found = views.filter((view) => fits(namesOf(view), name));
    const buttons = found.length > 1 ? views.filter(isPressable) : [];
    return (
      found.findLast((view) => buttons.some((button) => contains(button, view))) ?? found.at(-1)
    );
  }

  /**
   * Polls until the first function returns a truthy value, and resolves to that value. Rejects after the
   * last attempt.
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
    throw new Error(`${describeFailure()}. The screen shows: ${this.read()}`);
  }

  find(name: Name): Promise<View> {
    return this.waitFor(
      () => this.look(name),
      () => `${name} is not on the screen`,
    );
  }

  async gone(name: Name): Promise<void> {
    await this.waitFor(
      () => !this.look(name),
      () => `${name} is still on the screen`,
    );
  }

  read(): string {
    const { title = '', message = '' } = this.phone.alerts.current() ?? {};
    return [this.phone.screen.tree.read(), title, message].filter(Boolean).join(' || ');
  }

  /**
   * Scrolls the surrounding list until a press can reach the element, also if something that floats
   * above the list covers it.
   */
  private reach(view: View): void {
    const { screen } = this.phone;
    const { x, y } = centerOf(screen.frameOf(view));
    const list = screen.tree
      .views()
      .filter(({ name }) => name.endsWith('ScrollView'))
      .findLast((each) => each.tag !== view.tag && contains(each, view));
    if (!list) return;
    const middle = centerOf(screen.frameOf(list));
    const isMet = (at: Point) => {
      const target = screen.meet(at);
      return !!target && contains(list, target);
    };
    if (isInside({ x: 0, y: 0, ...SIZE }, { x, y }) && (isMet({ x, y }) || !isMet(middle))) return;
    const from = screen.getScrollOffset(list);
    screen.scroll(list, { x: from.x + x - middle.x, y: from.y + y - middle.y });
  }

  /**
   * Returns the view that a press on the element hits, or a message that says why the press cannot
   * reach the element.
   */
  private aim(name: Name): { target: View; x: number; y: number } | string {
    const { screen } = this.phone;
    const view = this.look(name);
    if (!view) return `${name} is not on the screen`;
    if (screen.dialogs.isAnyClosing()) return 'A modal never closes';
    if (screen.hasJustScrolled()) return 'A list never stops moving';
    this.reach(view);
    const at = centerOf(screen.frameOf(view));
    if (at.y > screen.keyboard.top()) return `The keyboard covers ${name}`;
    const target = screen.meet(at);
    if (!target) return `${name} is outside of the screen`;
    if (!contains(view, target) && !contains(target, view)) {
      return `${describe(target)} covers ${name}`;
    }
    return { target: isWord(view) ? view : target, ...at };
  }

  /**
   * Resolves to the element's position as soon as the element can be pressed and has stopped
   * moving.
   */
  private reachable(name: Name): Promise<{ target: View; x: number; y: number }> {
    let failure = '';
    let previous = { x: NaN, y: NaN };
    return this.waitFor(
      () => {
        const target = this.aim(name);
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
   * Drags a finger from the middle of an element. Resolves to whether a gesture recognizer received
   * the drag.
   */
  async draw(name: Name, by: { x: number; y: number }): Promise<boolean> {
    const { target, ...from } = await this.reachable(name);
    return this.phone.gestures.draw(target, from, by);
  }

  /** Drags a finger horizontally. */
  async swipe(name: Name, by: number): Promise<void> {
    assert(await this.draw(name, { x: by, y: 0 }), `${name} does not react to a swipe`);
  }

  async press(name: Name, { hold = 40 } = {}): Promise<void> {
    if (this.pressAlert(name)) return;
    const { target, x, y } = await this.reachable(name);
    const { tree, touch } = this.phone.screen;
    const finger = touch(target, { x, y });
    finger.begin(now());
    await pause(hold);
    finger.end(now());
    // Text fields get the keyboard from the system, not from the app.
    if (isInput(target) && hold < 500) this.phone.screen.keyboard.focus(tree.current(target));
    await pause(30);
    await this.settle();
  }

  /** Waits until the app has finished reacting to a press and no modal is closing. */
  private async settle(): Promise<void> {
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
  private pressAlert(name: Name): boolean {
    const button = this.phone.alerts.current()?.buttons.find(({ text }) => fits([text], name));
    button?.press();
    return !!button;
  }

  hold = (name: Name, time = 700): Promise<void> => this.press(name, { hold: time });

  /** Waits until the field has the focus and the keyboard is open without covering the field. */
  async writesIn(name: Name): Promise<View> {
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

  /** Returns the field if it can be typed into, or a message that says why not. */
  private findFocusedField(name: Name): View | string {
    const { frameOf, keyboard } = this.phone.screen;
    const field = this.look(name);
    if (!field) return `${name} is not on the screen`;
    if (!keyboard.isUp()) return `The keyboard does not open for ${name}`;
    if (keyboard.focused()?.tag !== field.tag) return `${name} does not have the focus`;
    const { y, height } = frameOf(field);
    // Of a high field, only the first line must be visible.
    const firstLineEnd = y + Math.min(height, 40);
    if (firstLineEnd > keyboard.top()) return `The keyboard covers ${name}`;
    return field;
  }

  /** Replaces the text of a field, and focuses the field first if necessary. */
  async type(name: Name, text: string, word?: Word): Promise<void> {
    const { screen } = this.phone;
    const field = await this.find(name);
    assert(isInput(field), `${name} is not a text field but a ${field.name}`);
    const hasKeyboard = screen.keyboard.isUp() && screen.keyboard.focused()?.tag === field.tag;
    if (!hasKeyboard) await this.press(name);
    screen.typing.write(await this.writesIn(name), text, word);
    await pause(30);
  }

  /** Returns the text of a field. */
  async reads(name: Name): Promise<string> {
    return this.phone.screen.typing.read(await this.find(name));
  }

  /**
   * Presses Android's Back key, which closes the keyboard first. On an iPhone, presses the app's
   * own Back button.
   */
  async back(): Promise<void> {
    const { screen, emit } = this.phone;
    if (this.platform === 'ios') return this.press('Back');
    const dialog = screen.tree.windows().findLast(({ name }) => name.endsWith('ModalHostView'));
    if (screen.keyboard.isUp()) await screen.keyboard.close();
    else if (dialog) screen.tree.send(dialog, 'topRequestClose');
    else emit('hardwareBackPress', null);
    await pause(300);
  }

  /** Closes the keyboard, which may cover other elements. */
  async hideKeyboard(): Promise<void> {
    const { keyboard } = this.phone.screen;
    if (keyboard.isUp()) await keyboard.close();
    // The screen moves back after the keyboard has closed.
    await pause(200);
  }

  /** Opens a deep link of the app and gives the screen a moment to appear. */
  async open(address: string): Promise<void> {
    this.phone.openUrl(`ombrin://${address}`);
    await pause(400);
  }

  /** Waits until a sound plays. */
  async hears(): Promise<void> {
    await this.waitFor(
      () => this.phone.audio.countPlayingSounds() > 0,
      () => 'No sound plays',
    );
  }

  /** Waits until the microphone is open. */
  async isHeard(): Promise<void> {
    await this.waitFor(
      () => this.phone.audio.isMicrophoneOpen(),
      () => 'The microphone does not open',
    );
  }

  async hearsNothing(): Promise<void> {
    await this.waitFor(
      () => this.phone.audio.countPlayingSounds() === 0,
      () => 'A sound keeps playing',
    );
  }
}
