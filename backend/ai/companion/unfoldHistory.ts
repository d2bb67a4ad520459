import type { ChatMessage } from '../chatJob';

/**
 * Roles that write first are told of the chat in one message, between two headings and a line for
 * each thing that was said; what follows is about the role and the user. Gives it the form of all
 * other requests.
 */
export const unfoldHistory = (messages: ChatMessage[]): ChatMessage[] =>
  messages.flatMap((message) => {
    const [, history, rest = ''] =
      /^【最近的聊天記錄】\n([^]*?)\n?【本輪主動訊息規則([^]*)$/.exec(message.content) ?? [];
    if (history === undefined) return [message];
    const lines = history.split(/(?:^|\n)- /).slice(1);
    return [
      { role: 'system' as const, content: rest },
      ...lines.flatMap((line): ChatMessage[] => {
        const [, speaker = '', content = ''] = /^(.+?)：([^]*)$/.exec(line) ?? [];
        if (!speaker || /^（/.test(line)) return [];
        return [{ role: speaker === '使用者' ? 'user' : 'assistant', content }];
      }),
    ];
  });
