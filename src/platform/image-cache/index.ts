/** Browsers use their cache by themselves, so the remote address is enough. */
export const getCachedImageUri = async (address: string): Promise<string> => address;
