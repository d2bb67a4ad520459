const MARKS = ['`', '#', '[', '<'];

/** Bubbles draw bold words. Other marks of Markdown and HTML would be read along. */
export const withoutMarkup = (text: string): string =>
  // Few texts have any, and long ones are not to be felt.
  MARKS.some((mark) => text.includes(mark))
    ? text
        .replace(/```(?:\w*\n)?/g, '')
        .replace(/^#{1,6} +/gm, '')
        .replace(/\[([^[\]\n]+)\]\((https?:\/\/[^\s()]+)\)/g, '$1 ($2)')
        .replace(/<br ?\/?>/gi, '\n')
        .trim()
    : text.trim();
