import assert from 'node:assert/strict';
import type { JourneyTestsByTitle } from './journey';
import { findNoaRoleId } from './screenRoutes';
import { signIn } from './signIn';
import { sendMessage, waitForReply } from './openFirstChat';
import type { SimulatedUser } from './SimulatedUser';

const CONTROLS_TO_PRESS = [
  'Stickers',
  'Message...',
  'Stickers',
  'More options',
  'Message...',
  'Stickers',
];

/**
 * Presses an element and checks that other elements move to their new positions without
 * overshooting.
 */
async function checkElementsMoveSmoothly(
  user: SimulatedUser,
  pressedElementLabel: string,
  movingElementLabels: (string | RegExp)[],
) {
  const { screen } = user.phone;
  const readPositions = () =>
    movingElementLabels.map((name) => screen.frameOf(user.query(name)!).y);
  const samples = [readPositions()];
  let isMoving = true;
  const movement = user.press(pressedElementLabel).then(() => user.pause(1000));
  void movement.finally(() => (isMoving = false));
  while (isMoving) {
    samples.push(readPositions());
    await user.pause(8);
  }
  await movement;
  movingElementLabels.forEach((name, index) => {
    const positions = samples.map((sample) => sample[index]!);
    const [top, bottom] = [positions[0]!, positions.at(-1)!].sort((a, b) => a - b) as [
      number,
      number,
    ];
    const overshoot = Math.max(top - Math.min(...positions), Math.max(...positions) - bottom);
    assert(
      overshoot < 5,
      `After a press on "${pressedElementLabel}", "${name}" overshoots by ${overshoot} points: ${positions.join(' ')}`,
    );
  });
}

/** Tests features that depend on native code. The tests run on a simulated phone. */
export default {
  async 'the app works after a garbage collection'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    await user.phone.collectGarbage();
    await user.press('Noa');
    await user.press('Close');
    await user.find('Message...');
  },

  async 'a voice message whose download failed can be retried'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await sendMessage(user, 'Send me a voice message');
    user.phone.interruptDownloads(true);
    await waitForReply(user);
    await user.find('Try again');
    user.phone.interruptDownloads(false);
    await user.hideKeyboard();
    await user.press('Try again');
    await user.press(/^Voice \d/);
    await user.waitForSound();
  },

  async 'the keyboard does not cover the message field after a sheet was open'(user) {
    await user.press('Messages');
    await user.press('Noa');
    await user.press('Basic');
    await user.press('Warm');
    await user.press('Confirm');
    await user.waitUntilGone('Choose a model');
    await user.press('Message...');
    await user.waitForKeyboard('Message...');
  },

  async 'switching between stickers and keyboard moves the chat smoothly'(user) {
    await user.press('Messages');
    await user.press('Noa');
    for (const control of CONTROLS_TO_PRESS)
      await checkElementsMoveSmoothly(user, control, ['Stickers', /^The fern/]);
  },

  async 'the same on iPhones with Liquid Glass'(user) {
    if (user.platform === 'android') return;
    Object.assign(expo.modules.ExpoGlassEffect!, { isLiquidGlassAvailable: true });
    await user.find('Noa');
    // The simulation cannot press the system's native tabs, so open the chat with a link.
    await user.open(`chat?id=${findNoaRoleId()}`);
    const { frameOf } = user.phone.screen;
    const [model, field] = [
      frameOf(await user.find('Warm')),
      frameOf(await user.find('Message...')),
    ];
    assert(model.y + model.height < field.y, 'The name of the model overlaps the message field');
    for (const control of CONTROLS_TO_PRESS)
      await checkElementsMoveSmoothly(user, control, ['Stickers', /^The fern/]);
  },

  async 'the voice message of a gift plays once'(user) {
    await user.press('Messages');
    await user.find('Noa');
    const id = findNoaRoleId();
    await user.open(`gift-shop?contactId=${id}&id=${id}`);
    await user.press('Beam of Love');
    await user.press('Buy now');
    await user.find('Gift message');
    await user.press('Buy now');
    await user.press('Confirm');
    await user.pause(11_500);
    await user.open(`gift-shop/cabinet?contactId=${id}`);
    await user.press(/^(Voice|Heart voice|Play|Listen).*/);
    await user.waitForSound();
    await user.pause(2000);
    await user.waitForSilence();
  },
} satisfies JourneyTestsByTitle;
