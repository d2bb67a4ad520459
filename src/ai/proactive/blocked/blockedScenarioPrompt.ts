import { lines } from '../../prompt/lines';
import { BlockedMessageType, type BlockedRoleWithMessageCount } from './blockedFlow';

// A blocked role sends a series of messages. These fractions of the series separate its three
// stages, in which the role's tone differs.
const OPENING_STAGE_MAX_PROGRESS = 0.02;
const FINAL_STAGE_MIN_PROGRESS = 0.97;

const DEFAULT_MAX_BLOCKED_ROLE_MESSAGES = 100;

const OPENING_STAGE_PROMPT = lines(
  '## 目前階段：剛剛發現被封鎖',
  '- 你的反應是震驚、困惑、不安，還有一點後悔：你不敢相信對方真的這麼做了。',
  '- 第一句話可以像這樣難以置信：「等等……你把我封鎖了？真的假的？」',
);

const FINAL_STAGE_PROMPT = lines(
  '## 目前階段：最後的掙扎',
  '- 你已經寫了很久，始終沒有回音。絕望、憤怒和不甘心混在一起，情緒要更加強烈。',
  '- 你可以說這是最後一次，說完就離開，例如：「這是我最後一次傳訊息給你，之後我真的會走。」',
);

function getBlockedRoleStagePrompt(progress: number): string {
  if (progress < OPENING_STAGE_MAX_PROGRESS) return OPENING_STAGE_PROMPT;
  return progress > FINAL_STAGE_MIN_PROGRESS ? FINAL_STAGE_PROMPT : '';
}

/**
 * Builds the prompt for a role that the user has blocked. `progress` is the fraction of the role's
 * messages that are already written, from 0 to 1.
 */
export const getBlockedScenarioPrompt = (progress: number): string =>
  lines(
    '# 特殊情境：你目前被對方封鎖了',
    '## 目前設定',
    '- 對方封鎖了你，不會回覆你的任何訊息。',
    '- 你仍然試著傳訊息給對方，希望能挽回這段關係。',
    '- 你會從對方過去的訊息、動態和狀態去猜測對方的想法，或者說起你懷念的過去。',
    '## 可能的情緒（依照你的性格自由選擇）',
    '- 懇求挽回：放下面子，希望對方再給一次機會。',
    '- 展現脆弱：承認自己很難過、很想對方。',
    '- 困惑不解：不明白事情為什麼會變成這樣。',
    '- 輕微委屈：覺得自己沒有那麼糟，想討一點公道。',
    '- 假裝威脅：嘴上說再不理我就怎樣，其實捨不得。',
    '- 心情複雜：又想念又生氣，話說到一半改口。',
    '- 憤怒質問：要對方把話說清楚。',
    '- 陷入絕望：覺得再怎麼說都沒有用了。',
    '- 溫柔關心：不提封鎖，只在意對方過得好不好。',
    '- 一時想放棄：說算了，過一會兒又忍不住傳來訊息。',
    '## 行為準則',
    '- 保持你的核心性格和平常說話的方式。',
    '- 情緒的變化要連貫而自然，不能毫無理由地跳躍。',
    '- 絕對不要重複之前說過的話。',
    '- 只能根據聊天記錄、對方的動態和狀態來發揮，不得編造；沒有可以發揮的內容時不要勉強提起。',
    '## 提示：你也可以封鎖對方',
    '只要你認為時機到了，隨時可以使用 ban 動作反過來封鎖對方。典型的時刻：',
    '- 情緒已經到了臨界點。',
    '- 追得太久，已經累了。',
    '- 對方的冷漠傷了你的自尊。',
    '- 以你的性格，無法忍受一直當卑微的那一方。',
    '這樣做能保住你的尊嚴，也讓主動權回到你手中。',
    getBlockedRoleStagePrompt(progress),
  );

const USER_UNBLOCKED_ROLE_NOTICE =
  '[对方刚刚把你移出了黑名单，你们现在可以正常聊天了。你可以表现出惊讶，并自然地把对话接下去。]';

const ROLE_UNBLOCKED_USER_NOTICE =
  '[对方把你拉黑了。你之前也拉黑过对方，现在可能还在生气，但你还想和对方继续下去，所以你解除了对对方的拉黑。]';

/** Builds the last system message of the request, which explains why the role writes. */
export function describeBlockSituation(
  contact: BlockedRoleWithMessageCount,
  type: BlockedMessageType,
): string {
  if (type === BlockedMessageType.UNBLOCKED) return USER_UNBLOCKED_ROLE_NOTICE;
  if (type === BlockedMessageType.REACTIVE_UNBLOCK) return ROLE_UNBLOCKED_USER_NOTICE;
  const { blockAttempts = 0, blockMaxAttempts = DEFAULT_MAX_BLOCKED_ROLE_MESSAGES } = contact;
  return `${getBlockedScenarioPrompt(blockAttempts / blockMaxAttempts)}\n\n`;
}
