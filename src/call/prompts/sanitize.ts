const QUOTES = /^["'“”‘’「」『』]+|["'“”‘’「」『』]+$/g;
const ASIDES = /（[^）]*）|\([^)]*\)|【[^】]*】|\[[^\]]*\]/g;

/** What a model wants said, without what cannot be said: stage directions, and quotation marks. */
export const sanitize = (answer: string): string =>
  answer.replace(ASIDES, '').trim().replace(QUOTES, '').trim();
