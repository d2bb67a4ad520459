import fs from 'node:fs';
import path from 'node:path';
import { root } from '../scripts/runCommand';
import { startPhone, type PhoneOptions } from './device/startPhone';
import { User } from './User';

/** Starts the app on a simulated phone. The name becomes part of the user's e-mail address. */
export async function startUser(
  name: string,
  options: Omit<PhoneOptions, 'modules' | 'appConfig'>,
): Promise<User> {
  const phone = await startPhone({
    ...options,
    modules: path.join(root, 'node_modules'),
    appConfig: JSON.parse(fs.readFileSync(path.join(root, 'app.json'), 'utf8')).expo,
  });
  phone.run();
  return new User(phone, options.backendUrl, `${name}-${options.platform}@example.com`);
}
