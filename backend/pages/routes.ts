import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { BackendContext } from '../context';
import { createPublicRoute, FileResponse } from '../http/route';
import type { Route } from '../http/route';
import { rolePageRoute } from './rolePage';

interface StaticPage {
  paths: string[];
  title: string;
  text: string;
}

/** Static pages, such as the terms of use. Their texts apply only to this local server. */
const pages: StaticPage[] = [
  {
    paths: ['/privacy'],
    title: 'Privacy policy · 隱私權政策',
    text: 'This is a local server. What you write stays in the database and the files of the machine that it runs on, and goes to an AI server only if its owner has set one.<br><br>這是本機伺服器。你寫下的內容只會保存在執行它的電腦上；只有在擁有者設定了 AI 伺服器時，才會傳送給它。',
  },
  {
    paths: ['/terms'],
    title: 'User agreement · 使用者協議',
    text: 'The characters are played by a program, and what they say is made up. Whoever runs this server answers for how it is used.<br><br>角色由程式扮演，所說的內容皆為虛構。使用方式由架設此伺服器的人負責。',
  },
  {
    paths: ['en', 'ja', 'ko', 'zh-tw'].map((language) => `/payment-agreement-${language}`),
    title: 'Payment agreement · 儲值服務協議',
    text: 'Nothing can be bought here. Pirra on this server is play money.<br><br>這裡無法購買任何東西，此伺服器上的 Pirra 僅供試用。',
  },
  {
    paths: ['/en/share'],
    title: 'How to share · 分享規則',
    text: 'Take a screenshot of a chat that made you smile, add #ombrin and post it where your friends are. This server cannot see posts, so it pays nothing for them.<br><br>截下讓你會心一笑的聊天，加上 #ombrin，分享給朋友。此伺服器看不到貼文，因此不會發放獎勵。',
  },
  {
    paths: ['/feedback-next/ombrinlocal0'],
    title: 'Feedback · 意見回饋',
    text: 'Nobody reads feedback for a server that runs on your own machine. Tell the person who set it up.<br><br>這是在自己電腦上執行的伺服器，沒有人會閱讀意見回饋。請直接告訴架設它的人。',
  },
  {
    paths: ['/sticker-artists/little-cloud'],
    title: 'Little Cloud · 小雲朵',
    text: 'Drawn at Ombrin Studio, on a day with good weather.<br><br>由 Ombrin Studio 在一個好天氣的日子裡畫成。',
  },
];

const createPageHtml = ({ title, text }: StaticPage) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
  :root { color-scheme: light dark }
  body { font: 16px/1.6 system-ui, sans-serif; max-width: 36em; margin: 0 auto; padding: 24px }
  h1 { font-size: 20px }
</style>
<h1>${title}</h1><p>${text}</p></html>`;

const createWebPageRoute = (path: string, content: Buffer, type: string) =>
  createPublicRoute(
    'GET',
    path,
    () => new FileResponse(content, { 'content-type': `${type}; charset=utf-8` }),
  );

/**
 * Creates the routes for web pages, such as the terms, and for the captcha that users solve before
 * they get a code by SMS.
 */
export const createWebPageRoutes = (context: BackendContext): Route[] => [
  rolePageRoute(context),
  ...pages.flatMap((page) =>
    page.paths.map((path) =>
      createWebPageRoute(path, Buffer.from(createPageHtml(page)), 'text/html'),
    ),
  ),
  createWebPageRoute(
    '/api/captcha.js',
    readFileSync(join(__dirname, 'captcha.js')),
    'text/javascript',
  ),
];
