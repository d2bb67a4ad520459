/** iPhones put it there when they write a JPEG. */
export const putOnWhite = async (uri: string): Promise<string> => uri;
