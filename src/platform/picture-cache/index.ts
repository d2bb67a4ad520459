/** Browsers use their cache by themselves, so the remote address is enough. */
export const getNearestAddress = async (address: string): Promise<string> => address;
