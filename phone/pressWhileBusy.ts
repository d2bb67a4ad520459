import { now, pause } from './device/node';
import { centerOf } from './device/View';
import type { User } from './User';

/** Presses one thing after the other, while the phone has no time to hear of any. */
export async function pressWhileBusy(user: User, ...names: string[]): Promise<void> {
  const { screen } = user.phone;
  const fingers = [];
  for (const name of names) {
    const at = centerOf(screen.frameOf(await user.find(name)));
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
