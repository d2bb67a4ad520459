export const pickDefinedFields = <T extends object, K extends keyof T>(
  record: T,
  names: readonly K[],
): Partial<Pick<T, K>> =>
  Object.fromEntries(
    names.filter((name) => record[name] !== undefined).map((name) => [name, record[name]]),
  ) as Partial<Pick<T, K>>;

export const omitFields = <T extends object>(
  record: T,
  shouldOmit: (value: unknown, name: string) => boolean,
): T =>
  Object.fromEntries(
    Object.entries(record).filter(([name, value]) => !shouldOmit(value, name)),
  ) as T;
