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

/** How often a user looks for something, a minute at least. A busy machine gets longer for it. */
const PATIENCE = 2000;

type Name = string | RegExp;

/** A part of a text, which can be pressed by itself. */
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

/** What somebody does with the phone. Things are called by their text, label or placeholder. */
export class User {
  constructor(
    readonly phone: Phone,
    readonly backendUrl: string,
    /** Everybody has an account of their own. */
    readonly address: string,
  ) {}

  get platform() {
    return this.phone.platform;
  }

  readonly pause = pause;

  /** What can be pressed comes first; then the last one, because it stands above those before it. */
  look(name: Name): View | undefined {
    const views = this.phone.screen.tree.views();
    const found = views.filter((view) => fits(namesOf(view), name));
    const buttons = found.length > 1 ? views.filter(isPressable) : [];
    return (
      found.findLast((view) => buttons.some((button) => contains(button, view))) ?? found.at(-1)
    );
  }

  /** Asks again until there is an answer. */
  private async until<T>(ask: () => T | undefined | false, complain: () => string): Promise<T> {
    for (let looks = 0; looks < PATIENCE; looks += 1) {
      const answer = ask();
      if (answer) return answer;
      await pause(30);
    }
    throw new Error(`${complain()}. It shows: ${this.read()}`);
  }

  find(name: Name): Promise<View> {
    return this.until(
      () => this.look(name),
      () => `No ${name} on the screen`,
    );
  }

  async gone(name: Name): Promise<void> {
    await this.until(
      () => !this.look(name),
      () => `${name} stays on the screen`,
    );
  }

  read(): string {
    const { title = '', message = '' } = this.phone.alerts.current() ?? {};
    return [this.phone.screen.tree.read(), title, message].filter(Boolean).join(' || ');
  }

  /** Scrolls until the thing can be reached, also from below what floats over its list. */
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
    const from = screen.scrolledTo(list);
    screen.scroll(list, { x: from.x + x - middle.x, y: from.y + y - middle.y });
  }

  /** What a finger meets that aims at something, or why it does not get there. */
  private aim(name: Name): { target: View; x: number; y: number } | string {
    const { screen } = this.phone;
    const view = this.look(name);
    if (!view) return `No ${name} on the screen`;
    if (screen.dialogs.isAnyLeaving()) return 'A dialog never goes away';
    if (screen.hasJustScrolled()) return 'A list never stands still';
    this.reach(view);
    const at = centerOf(screen.frameOf(view));
    if (at.y > screen.keyboard.top()) return `${name} lies below the keyboard`;
    const target = screen.meet(at);
    if (!target) return `${name} lies outside of the screen`;
    if (!contains(view, target) && !contains(target, view)) {
      return `${name} lies below ${describe(target)}`;
    }
    return { target: isWord(view) ? view : target, ...at };
  }

  /** The place of a thing that a finger can get to, once it stands still: nobody hits what moves. */
  private reachable(name: Name): Promise<{ target: View; x: number; y: number }> {
    let complaint = '';
    let before = { x: NaN, y: NaN };
    return this.until(
      () => {
        const place = this.aim(name);
        complaint = typeof place === 'string' ? place : `${name} never stands still`;
        if (typeof place === 'string') return undefined;
        const isStill = place.x === before.x && place.y === before.y;
        before = place;
        return isStill && place;
      },
      () => complaint,
    );
  }

  /** Draws a finger over the screen, from the middle of a thing. Answers whether anything follows. */
  async draw(name: Name, by: { x: number; y: number }): Promise<boolean> {
    const { target, ...from } = await this.reachable(name);
    return this.phone.gestures.draw(target, from, by);
  }

  /** Draws a finger to the side. */
  async swipe(name: Name, by: number): Promise<void> {
    assert(await this.draw(name, { x: by, y: 0 }), `Nothing follows a finger on ${name}`);
  }

  async press(name: Name, { hold = 40 } = {}): Promise<void> {
    if (this.pressAlert(name)) return;
    const { target, x, y } = await this.reachable(name);
    const { tree, touch } = this.phone.screen;
    const finger = touch(target, { x, y });
    finger.begin(now());
    await pause(hold);
    finger.end(now());
    // The system itself gives a field the keyboard.
    if (isInput(target) && hold < 500) this.phone.screen.keyboard.focus(tree.current(target));
    await pause(30);
    await this.settle();
  }

  /** Waits until a press has led where it leads: nobody presses on a screen that is just leaving. */
  private async settle(): Promise<void> {
    const { screen, settle } = this.phone;
    await settle();
    if (!screen.dialogs.isAnyLeaving()) return;
    await this.until(
      () => !screen.dialogs.isAnyLeaving(),
      () => 'A dialog never goes away',
    );
    await settle();
  }

  /** Presses a button of the system's own dialog, if there is one. */
  private pressAlert(name: Name): boolean {
    const button = this.phone.alerts.current()?.buttons.find(({ text }) => fits([text], name));
    button?.press();
    return !!button;
  }

  hold = (name: Name, time = 700): Promise<void> => this.press(name, { hold: time });

  /** The keyboard is up for this field, and does not lie over it. */
  async writesIn(name: Name): Promise<View> {
    const { screen } = this.phone;
    const { keyboard } = screen;
    let complaint = '';
    return this.until(
      () => {
        const field = this.look(name);
        const { y, height } = field ? screen.frameOf(field) : { y: 0, height: 0 };
        if (!field) complaint = `No ${name} on the screen`;
        else if (!keyboard.isUp()) complaint = `The keyboard does not come for ${name}`;
        else if (keyboard.focused()?.tag !== field.tag) complaint = `The keyboard is not ${name}'s`;
        else if (Math.min(y + height, y + 40) > keyboard.top()) {
          complaint = `The keyboard lies over ${name}`;
        } else return field;
        return undefined;
      },
      () => complaint,
    );
  }

  /** Presses a field, if it has not the keyboard already, and makes this its text. */
  async type(name: Name, text: string, word?: Word): Promise<void> {
    const { screen } = this.phone;
    const there = await this.find(name);
    assert(isInput(there), `${name} is no field but a ${there.name}`);
    if (screen.keyboard.focused()?.tag !== there.tag || !screen.keyboard.isUp()) {
      await this.press(name);
    }
    screen.typing.write(await this.writesIn(name), text, word);
    await pause(30);
  }

  /** What stands in a field. */
  async reads(name: Name): Promise<string> {
    return this.phone.screen.typing.read(await this.find(name));
  }

  /** Android's own key, which closes the keyboard first; an iPhone has only what the app shows. */
  async back(): Promise<void> {
    const { screen, emit } = this.phone;
    if (this.platform === 'ios') return this.press('Back');
    const dialog = screen.tree.windows().findLast(({ name }) => name.endsWith('ModalHostView'));
    if (screen.keyboard.isUp()) await screen.keyboard.close();
    else if (dialog) screen.tree.send(dialog, 'topRequestClose');
    else emit('hardwareBackPress', null);
    await pause(300);
  }

  /** Makes the rest of the screen reachable again. */
  async hideKeyboard(): Promise<void> {
    const { keyboard } = this.phone.screen;
    if (keyboard.isUp()) await keyboard.close();
    // The screen follows.
    await pause(200);
  }

  /** Opens an address of the app, and stays for a moment. */
  async open(address: string): Promise<void> {
    this.phone.openUrl(`ombrin://${address}`);
    await pause(400);
  }

  /** Something sounds. */
  async hears(): Promise<void> {
    await this.until(
      () => this.phone.audio.countSounding() > 0,
      () => 'Nothing sounds',
    );
  }

  /** The microphone is open. */
  async isHeard(): Promise<void> {
    await this.until(
      () => this.phone.audio.isListening(),
      () => 'The microphone stays closed',
    );
  }

  async hearsNothing(): Promise<void> {
    await this.until(
      () => this.phone.audio.countSounding() === 0,
      () => 'Something goes on sounding',
    );
  }
}
