import { now, pause } from './device/node';
import { getCenter } from './device/SimulatedView';
import type { SimulatedUser } from './SimulatedUser';

/** Presses several elements before the app has processed any of the presses. */
export async function pressInQuickSuccession(
  user: SimulatedUser,
  ...names: string[]
): Promise<void> {
  const { screen } = user.phone;
  const fingers = [];
  for (const name of names) {
    const at = getCenter(screen.frameOf(await user.find(name)));
    fingers.push(screen.touch(screen.meet(at)!, at));
  }
  let time = now();
  for (const finger of fingers) {
    finger.begin((time += 100));
    await pause(0);
    finger.end((time += 50));
    await pause(0);
  }
}
