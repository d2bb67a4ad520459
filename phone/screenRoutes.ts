import fs from 'node:fs';
import path from 'node:path';

/** Paths of all screens without parameters in their path. */
export const screenRoutes = fs
  .readdirSync(path.join(__dirname, '../src/app'), { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.tsx') && !/_layout|\+|\[/.test(file))
  .map((file) => file.replace(/\([^)]*\)\/|(\/?index)?\.tsx$/g, ''));

export const toFileName = (route: string): string => route.replace(/\//g, '-') || 'index';

/**
 * Adds the id of a role (an AI character) to a route. Screens expect this id under different
 * parameter names, so the route gets all of these names.
 */
export const addRoleIdToRoute = (route: string, id: string): string =>
  `${route}?${new URLSearchParams({ id, contactId: id, userId: id })}`;

/**
 * Returns the id of a role in the list of chats. Must run in the app, because it reads the app's
 * local storage.
 */
export function findRoleIdByName(name: string): string {
  const contacts = JSON.parse(localStorage.getItem('contacts') ?? '[]') as Record<string, string>[];
  return contacts.find((contact) => contact.name === name)!.id!;
}

/** Returns the id of Noa, a role that every new user has. */
export const findNoaRoleId = (): string => findRoleIdByName('Noa');
