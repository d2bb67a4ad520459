/** Where the parts of a line were last said, the latest first; -1 stands for never. */
const findPlaces = (choice: string, said: string): number[] =>
  choice
    .split(' | ')
    .map((part) => (said.includes(part) ? said.lastIndexOf(part) + part.length : -1))
    .sort((a, b) => b - a);

const compare = (one: number[], other: number[]): number =>
  (one[0] ?? 0) - (other[0] ?? 0) || (one.at(-1) ?? 0) - (other.at(-1) ?? 0);

/**
 * One of the choices that have not been said yet, else the one of which nothing has been said for
 * longest; "" when there is none.
 */
export function pick(choices: readonly string[], said = ''): string {
  const rated = choices
    .map((choice) => ({ choice, places: findPlaces(choice, said) }))
    .sort((a, b) => compare(a.places, b.places));
  const from = rated.filter(({ places }) => compare(places, rated[0]!.places) === 0);
  return from[Math.floor(Math.random() * from.length)]?.choice ?? '';
}

/** So many characters of a talk are fresh in everybody's mind. */
const FRESH = 600;

/** Whether something of each choice has been said, a moment ago or ever. */
export const isWornOut = (choices: readonly string[], said: string, length = FRESH): boolean =>
  choices.every((choice) => (findPlaces(choice, said.slice(-length))[0] ?? -1) >= 0);

/** The first of the choices that has not been said: what is asked for comes in the same order. */
export const pickNext = (choices: readonly string[], said: string): string =>
  choices.find((choice) => !isWornOut([choice], said, said.length)) ?? pick(choices, said);
