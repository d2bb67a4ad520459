/**
 * One of the choices, if possible one that has not been said before, and what was said last only
 * when there is no other; "" when there is none.
 */
export function pick(choices: string[], said = ''): string {
  const isNew = (choice: string) => !choice.split(' | ').some((part) => said.includes(part));
  const isNotLast = (choice: string) => !said.endsWith(choice.replaceAll(' | ', '\n'));
  const fitting = [choices.filter(isNew), choices.filter(isNotLast), choices];
  const from = fitting.find(({ length }) => length > 0) ?? [];
  return from[Math.floor(Math.random() * from.length)] ?? '';
}
