export type PropertyGroup = object;

/** The fields that say something, under the names of the analytics project. */
export function flattenGroup(name: string, group: PropertyGroup): Record<string, unknown> {
  const fields = Object.entries(group).filter(([, value]) => Boolean(value));
  return Object.fromEntries(fields.map(([key, value]) => [`${name}$$${key}`, value as unknown]));
}

/** Groups are flattened; plain values keep their name, also when they are empty or 0. */
export function flattenGroups(properties: Record<string, unknown>): Record<string, unknown> {
  const record: Record<string, unknown> = {};
  for (const [name, value] of Object.entries(properties)) {
    if (typeof value === 'object' && value !== null)
      Object.assign(record, flattenGroup(name, value));
    else if (value != null) record[name] = value;
  }
  return record;
}
