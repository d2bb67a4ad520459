/** Returns the URL unchanged, because browsers use their cache themselves. */
export const getCachedImageUri = async (imageUrl: string): Promise<string> => imageUrl;
