import fs from 'node:fs';
import path from 'node:path';
import type { Journey } from './journey';
import { signIn } from './signIn';

const routes = fs
  .readdirSync(path.join(__dirname, '../src/app'), { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.tsx') && !/_layout|\+|\[/.test(file))
  .map((file) => file.replace(/\([^)]*\)\/|(\/?index)?\.tsx$/g, ''));

export default {
  async 'every screen opens without an error'(user) {
    await signIn(user);
    await user.press('Messages');
    await user.find('Noa');
    const [contact] = JSON.parse(localStorage.getItem('contacts') ?? '[]') as { id: string }[];
    const id = contact!.id;
    for (const route of routes) {
      await user.open(`${route}?${new URLSearchParams({ id, contactId: id, userId: id })}`);
    }
  },
} satisfies Journey;
