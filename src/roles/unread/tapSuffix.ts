/** The words after a tap. The sentence before them ends in a word, so that Latin ones need a blank. */
export const formatTapSuffix = (suffix: string | undefined = ''): string =>
  /^[\p{Script=Latin}\d]/u.test(suffix) ? ` ${suffix}` : suffix;
