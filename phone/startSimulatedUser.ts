import fs from 'node:fs';
import path from 'node:path';
import { PROJECT_ROOT } from '../scripts/runCommand';
import { startPhone, type PhoneOptions } from './device/startPhone';
import { SimulatedUser } from './SimulatedUser';

/** Starts the app on a simulated phone. The name becomes part of the user's e-mail address. */
export async function startSimulatedUser(
  name: string,
  options: Omit<PhoneOptions, 'modules' | 'appConfig'>,
): Promise<SimulatedUser> {
  const phone = await startPhone({
    ...options,
    modules: path.join(PROJECT_ROOT, 'node_modules'),
    appConfig: JSON.parse(fs.readFileSync(path.join(PROJECT_ROOT, 'app.json'), 'utf8')).expo,
  });
  phone.run();
  return new SimulatedUser(phone, options.backendUrl, `${name}-${options.platform}@example.com`);
}
