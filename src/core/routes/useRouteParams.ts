import { useLocalSearchParams } from 'expo-router';

const isIdParam = (name: string): boolean => /(^id|Id)$/.test(name);

/**
 * Returns a parameter as one string. If a link to the app contains the parameter twice, returns the
 * first value. Returns undefined for unsafe ids.
 */
function toSingleParam(name: string, value: string | string[] | undefined): string | undefined {
  const text = Array.isArray(value) ? value[0] : value;
  // Ignore ids such as "__proto__". In an object with ids as keys, they would find a built-in
  // member instead of an entry.
  return text && isIdParam(name) && text in Object.prototype ? undefined : text;
}

/**
 * Returns the parameters of the screen's route. Each parameter is a string or undefined, never a
 * list.
 */
export function useRouteParams<Params extends object>(): { [Name in keyof Params]?: string } {
  const params = useLocalSearchParams();
  return Object.fromEntries(
    Object.entries(params).map(([name, value]) => [name, toSingleParam(name, value)]),
  ) as { [Name in keyof Params]?: string };
}
