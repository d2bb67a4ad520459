import { useLocalSearchParams } from 'expo-router';

const isId = (name: string): boolean => /(^id|Id)$/.test(name);

/** The one text of a parameter. Anybody can write a link, so it may be there twice. */
function toText(name: string, value: string | string[] | undefined): string | undefined {
  const text = Array.isArray(value) ? value[0] : value;
  // Records by id would find what every object has, as under "__proto__".
  return text && isId(name) && text in Object.prototype ? undefined : text;
}

/** What the address of the screen says, each parameter as one text or not at all. */
export function useRouteParams<Params extends object>(): { [Name in keyof Params]?: string } {
  const params = useLocalSearchParams();
  return Object.fromEntries(
    Object.entries(params).map(([name, value]) => [name, toText(name, value)]),
  ) as { [Name in keyof Params]?: string };
}
