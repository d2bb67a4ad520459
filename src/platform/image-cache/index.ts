/** Returns the URL unchanged, because browsers cache images automatically. */
export const getCachedImageUri = async (imageUrl: string): Promise<string> => imageUrl;
