import { buildSafeHtml } from './buildSafeHtml';

export const reportStyle = buildSafeHtml`<style>
:root { color-scheme: light dark; --paper: #f5f5f7; --card: #fff; --ink: #222; --faint: #6b6b70; --line: #dcdce0; --good: #2e9e4f; --bad: #d23c3c; }
@media (prefers-color-scheme: dark) { :root { --paper: #161618; --card: #232326; --ink: #eee; --faint: #a0a0a6; --line: #3c3c41; --good: #5ccb7c; --bad: #ff7878; } }
* { box-sizing: border-box; }
body { max-width: 960px; margin: 0 auto; padding: 24px 16px 64px; background: var(--paper); color: var(--ink); font: 16px/1.5 system-ui, sans-serif; overflow-wrap: anywhere; }
h1 { margin: 0; font-size: 26px; line-height: 1.3; }
h2 { margin: 40px 0 4px; font-size: 20px; }
h3, h4 { margin: 0 0 8px; font-size: 16px; }
small, .time { color: var(--faint); font-weight: normal; }
.badges { display: flex; flex-wrap: wrap; gap: 8px; margin: 0; padding: 0; list-style: none; }
.badges li { padding: 4px 12px; border-radius: 99px; background: var(--card); font-size: 14px; }
article { margin: 16px 0; padding: 16px; border-left: 5px solid var(--bad); border-radius: 12px; background: var(--card); }
article.valid { border-left-color: var(--good); }
.error { margin: 4px 0; color: var(--bad); }
details { margin: 8px 0; }
summary { padding: 8px 0; cursor: pointer; font-weight: 600; }
pre { margin: 0; padding: 12px; border-radius: 8px; background: var(--paper); font: 13px/1.5 ui-monospace, monospace; white-space: pre-wrap; overflow-wrap: anywhere; }
section > details > pre { background: var(--card); }
.review { margin-top: 16px; padding-top: 16px; border-top: 1px solid var(--line); }
.review label { display: inline-block; margin-right: 16px; padding: 6px 0; }
textarea { width: 100%; margin-top: 8px; padding: 8px; border: 1px solid var(--line); border-radius: 8px; background: var(--paper); color: inherit; font: inherit; }
</style>`;
