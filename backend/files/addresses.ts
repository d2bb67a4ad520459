/**
 * Addresses on this server are kept without its origin, which changes with the port and with
 * the network that a phone reaches it through.
 */
export const storedAddress = (origin: string, address: string): string =>
  address.startsWith(`${origin}/`) ? address.slice(origin.length) : address;

/** Whether a stored address is one of this server's files. */
export const isUploaded = (address: string): boolean => address.startsWith('/storage/');

export const publicAddress = <T extends string | undefined>(origin: string, address: T) =>
  (address?.startsWith('/') ? origin + address : address) as T;
