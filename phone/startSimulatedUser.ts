import fs from 'node:fs';
import path from 'node:path';
import { PROJECT_ROOT } from '../scripts/runCommand';
import { startPhone, type PhoneOptions } from './device/startPhone';
import { User } from './User';

/** Starts the app on a simulated phone. The name becomes part of the user's e-mail address. */
export async function startSimulatedUser(
  name: string,
  options: Omit<PhoneOptions, 'modules' | 'appConfig'>,
): Promise<User> {
  const phone = await startPhone({
    ...options,
    modules: path.join(PROJECT_ROOT, 'node_modules'),
    appConfig: JSON.parse(fs.readFileSync(path.join(PROJECT_ROOT, 'app.json'), 'utf8')).expo,
  });
  phone.run();
  return new User(phone, options.backendUrl, `${name}-${options.platform}@example.com`);
}
