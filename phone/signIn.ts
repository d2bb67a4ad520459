import { requestBackend } from './requestBackend';
import type { SimulatedUser } from './SimulatedUser';

/**
 * Signs in with a new e-mail address, which creates an account. Then answers the questions that the
 * app asks each new user, such as the nickname.
 */
export async function signIn(user: SimulatedUser): Promise<void> {
  const { address } = user;
  await user.type('E-mail', address);
  await user.press('Get a code');
  await user.find('Code');
  const { code } = await requestBackend<{ code: string }>(
    user,
    `/testing/sign-in-code?address=${address}`,
  );
  for (const digit of code) await user.press(digit);
  await user.type('Nickname', 'Robin');
  await user.press('Next');
  await user.press('Female');
  await user.press('Next');
  await user.press('Friend');
  await user.press('Done');
}
