import { isHttpUrl, parseMarkdownLink, trimUrlTrailingPunctuation } from './links';
import { decodeXmlEntities } from './xmlEntities';

export type AnnouncementContentPart =
  { type: 'text'; value: string } | { type: 'link'; value: string; url: string };

const HTML_LINK_PATTERN = /<a\s+[^>]*href=["'][^"']+["'][^>]*>[\s\S]*?<\/a>/;
const MARKDOWN_LINK_START_PATTERN = /\[[^\]]+\]\(https?:\/\//;
const BARE_URL_PATTERN = /https?:\/\/[a-z0-9][\w.~:/?#[\]@!$&'()*+,;=%-]*/;
const LINK_PATTERN = new RegExp(
  [HTML_LINK_PATTERN, MARKDOWN_LINK_START_PATTERN, BARE_URL_PATTERN]
    .map(({ source }) => source)
    .join('|'),
  'gi',
);

class AnnouncementPartsBuilder {
  readonly list: AnnouncementContentPart[] = [];

  addText(value: string): void {
    const last = this.list.at(-1);
    if (last?.type === 'text') last.value += value;
    else if (value) this.list.push({ type: 'text', value });
  }

  /** Adds a link to a web page. If the URL is invalid, adds only the label as text. */
  addLink(value: string, url: string): void {
    if (value && isHttpUrl(url)) this.list.push({ type: 'link', value, url: url.trim() });
    else this.addText(value);
  }

  addAnchor(anchor: string): void {
    const href = /href=(["'])([^"']+)\1/i.exec(anchor)?.[2];
    if (!href) {
      this.addText(anchor);
      return;
    }
    const label = anchor.slice(anchor.indexOf('>') + 1, -'</a>'.length);
    this.addLink(label || href, decodeXmlEntities(href));
  }

  addBareUrl(text: string): void {
    const { url, trailing } = trimUrlTrailingPunctuation(text);
    this.addLink(url, url);
    this.addText(trailing);
  }
}

export function splitAnnouncementContentParts(text?: string | null): AnnouncementContentPart[] {
  const parts = new AnnouncementPartsBuilder();
  if (!text) return parts.list;
  let parsedLength = 0;
  for (const { 0: match, index } of text.matchAll(LINK_PATTERN)) {
    // Skip a URL that is part of the previous link's URL, as in
    // "[label](https://a.com/?next=https://b.com)".
    if (index < parsedLength) continue;
    parts.addText(text.slice(parsedLength, index));
    parsedLength = index + match.length;
    if (match.startsWith('<')) {
      parts.addAnchor(match);
    } else if (match.startsWith('[')) {
      const link = parseMarkdownLink(text, index);
      if (link) parts.addLink(link.label, link.url);
      else parts.addText(match);
      parsedLength = link?.end ?? parsedLength;
    } else {
      parts.addBareUrl(match);
    }
  }
  parts.addText(text.slice(parsedLength));
  return parts.list;
}
