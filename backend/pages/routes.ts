import { FileReply, openRoute } from '../http/route';
import type { Route } from '../http/route';

interface LegalPage {
  paths: string[];
  title: string;
  text: string;
}

/** What is true of this server; the maker's own terms stand on the maker's site. */
const pages: LegalPage[] = [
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
];

const toHtml = ({ title, text }: LegalPage) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
  :root { color-scheme: light dark }
  body { font: 16px/1.6 system-ui, sans-serif; max-width: 36em; margin: 0 auto; padding: 24px }
  h1 { font-size: 20px }
</style>
<h1>${title}</h1><p>${text}</p></html>`;

/** The pages that the sign-in and the settings link to. */
export const pageRoutes = (): Route[] =>
  pages.flatMap((page) =>
    page.paths.map((path) =>
      openRoute(
        'GET',
        path,
        () =>
          new FileReply(Buffer.from(toHtml(page)), { 'content-type': 'text/html; charset=utf-8' }),
      ),
    ),
  );
