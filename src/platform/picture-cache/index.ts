/** A browser remembers by itself what it has shown. */
export const getNearestAddress = async (address: string): Promise<string> => address;
