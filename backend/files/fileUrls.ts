/**
 * Removes this server's origin from an address before it is stored. The origin changes with the
 * port and with the network.
 */
export const stripServerOrigin = (origin: string, address: string): string =>
  address.startsWith(`${origin}/`) ? address.slice(origin.length) : address;

/** Whether a stored address belongs to a file on this server. */
export const isOnThisServer = (address: string): boolean => address.startsWith('/storage/');

export const addServerOrigin = <T extends string | undefined>(origin: string, address: T) =>
  (address?.startsWith('/') ? origin + address : address) as T;
