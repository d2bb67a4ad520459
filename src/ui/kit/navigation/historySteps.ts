// Empty on phones. In browsers, `historySteps.web.ts` handles steps in the browser's history.
export {};
