import fs from 'node:fs';
import path from 'node:path';

/** The address of every screen that needs no more than somebody to be about. */
export const routes = fs
  .readdirSync(path.join(__dirname, '../src/app'), { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.tsx') && !/_layout|\+|\[/.test(file))
  .map((file) => file.replace(/\([^)]*\)\/|(\/?index)?\.tsx$/g, ''));

/** What the pictures of a screen are called. */
export const toFileName = (route: string): string => route.replace(/\//g, '-') || 'index';

/** An address with the role that it is about, under all names by which screens ask for it. */
export const withRole = (route: string, id: string): string =>
  `${route}?${new URLSearchParams({ id, contactId: id, userId: id })}`;

/** The id of a role in the list of chats. Runs in the app. */
export function findRole(name: string): string {
  const contacts = JSON.parse(localStorage.getItem('contacts') ?? '[]') as Record<string, string>[];
  return contacts.find((contact) => contact.name === name)!.id!;
}

/** Every new user knows her. */
export const findNoa = (): string => findRole('Noa');
