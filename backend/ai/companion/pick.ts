/** One of the choices, if possible one that has not been said before; "" when there is none. */
export function pick(choices: string[], said = ''): string {
  const fresh = choices.filter(
    (choice) => !choice.split(' | ').some((part) => said.includes(part)),
  );
  const from = fresh.length > 0 ? fresh : choices;
  return from[Math.floor(Math.random() * from.length)] ?? '';
}
