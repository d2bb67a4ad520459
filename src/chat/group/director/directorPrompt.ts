import { buildConstraints, lines } from '@/ai';
import { GROUP_MEMORY_CONTEXT_TITLE } from '../memories';
import {
  getGroupDirectorShortSpeakerId,
  GROUP_DIRECTOR_MAX_SENTENCE_CHARS,
  GROUP_DIRECTOR_MAX_SENTENCES_PER_TURN,
  GROUP_DIRECTOR_MAX_TURNS,
  GROUP_DIRECTOR_MIN_TURNS,
} from './directorLimits';
import type { GroupMemberBrief } from './memberBriefs';

const MEMORIES_TEMPLATE = `  <memories>
    <memory speakerId="r1">一句需要長期記住的事實</memory>
  </memories>`;

const describeReplyFormat = (enableMemories: boolean): string =>
  lines(
    '【格式（最高優先級）】',
    '<response>',
    '  <turn speakerId="r1">',
    '    <sentence>一句短句</sentence>',
    '  </turn>',
    enableMemories && MEMORIES_TEMPLATE,
    '</response>',
  );

const FORMAT_RULES = `規則：
- 只輸出 XML；不要輸出 JSON、Markdown 或任何解釋
- 最外層有且只有一個 response 標籤
- turn 只有 speakerId 一個屬性，裡面只放 sentence 標籤
- turn 出現的先後就是發言順序，不要另外加上順序欄位
- turn 共 ${GROUP_DIRECTOR_MIN_TURNS}～${GROUP_DIRECTOR_MAX_TURNS} 筆
- 每個 turn 的 sentence 數量為 1～${GROUP_DIRECTOR_MAX_SENTENCES_PER_TURN}
- 每句不超過 ${GROUP_DIRECTOR_MAX_SENTENCE_CHARS} 字
- 一個 sentence 標籤只放一句短句，不要把好幾句塞在一起
- 句子太長時，把它縮短，或接到下一個 sentence 標籤繼續說
- speakerId 只能填【角色】區塊中括號裡的短 ID（例如 r1、r2），不能填角色的 UUID 或名字
- 回覆語言是最高優先級的限制；角色小卡、歷史記錄或角色設定暗示了別的語言時，一律以「回覆語言」為準`;

const MEMORY_RULES = `【長期記憶判定】
- 是否輸出 <memories>，以【目前資訊】中的 memory_policy 為準
- memory_policy 為 skip 時，不要輸出 <memories>
- memory_policy 為 extract 時，在所有 turn 之後、</response> 之前輸出一個 <memories>，而且只能有一個；沒有值得記住的內容時，輸出空的 <memories></memories>
- 值得記住的是：使用者的重要事實、偏好與習慣、共同回憶、長期約定、進行中的計畫、關係的變化；使用者平淡地提過一次就足夠，不需要他開口要求記住
- 判斷時要看最近的歷史記錄與整個 <CURRENT_TURN>，不要只看最後一句
- 不要記：閒聊、玩笑、一時的情緒、一次性的問題、暫時的狀態，以及${GROUP_MEMORY_CONTEXT_TITLE}裡已經有的事實
- 每筆 memory 用 speakerId 指定應該記住它的角色，填【角色】區塊中的短 ID
- memory 的文字只用角色名字陳述事實；短 ID 只能出現在 speakerId，不能寫進文字，也不能寫成「名字（短 ID）」
- 每筆 memory 都會存進該角色與使用者的私聊記憶，所以只寫這個角色在私聊中可以知道的事，不要寫其他角色的私事
- 使用者對所有人說的事，為之後用得到的每個角色各寫一筆；只對某個角色說的事，只寫給那個角色；每輪最多 3 筆
- memory 寫的是要留下來的事實，不是對話經過；不要把你這一輪替角色編出的回覆當成事實`;

const describeMemberForGroupPrompt = (
  { name, briefCard, replyLanguageName, disableActionDescription }: GroupMemberBrief,
  index: number,
): string =>
  lines(
    `${name}（${getGroupDirectorShortSpeakerId(index)}）`,
    `- 回覆語言：必須使用${replyLanguageName.trim() || '繁體中文'}回覆`,
    buildConstraints(disableActionDescription, undefined).actionConstraint,
    `- 角色小卡：${briefCard.replace(/\s+/g, ' ').trim() || name}`,
  );

const STORY_RULES = `【內容基調】
- 句子要短，帶著情緒和曖昧；點到為止，留白比說明更好
- 一切都圍繞著「你」：在意、吃醋、爭著被注意、不小心露出來的關心
- 角色之間不要自顧自地長聊，把「你」晾在一邊
【使用者貼圖】
- 使用者可能只傳一張貼圖，內建的或自訂的都有；貼圖名稱就是這一輪的情緒或態度線索
- 只有貼圖時，角色也要自然地回應；不要說看不到或無法辨識貼圖，也不要請使用者改用文字
【角色使用規則】
- 嚴格遵守每個角色的設定、口頭禪、回覆語言和回覆風格
- 要不要描寫動作、表情、心理或場景，依照各個角色自己的「回复风格」那一行
- 每個角色只用自己的回覆語言說話，不要混用語言，也不要附上翻譯或其他語言的括號註解
- 舊的歷史記錄或舊的角色小卡用過別的語言，不代表這一輪可以沿用
- 每個 turn 只寫那個角色自己說的話，不要替其他角色或「你」發言
- 不必每個角色都出場，依照對話的節奏挑選；但「你」用 [@名字] 點到的角色一定要回應
- 至少讓一個角色有兩個 turn，或讓角色彼此接話；不要每人各說一句就結束
- speakerId 一律只填短 ID
【產生策略（必須選一種）】
模式 A 一來一往：
兩個角色輪流說短句，情緒一步一步升高
模式 B 關心＋嘴硬：
一個角色先靠近，另一個嘴硬或追問，最後用一句話收住
模式 C 爭取注意：
不同的角色對「你」說不同的話，隱約在較勁
【備用規則】
不確定時：
使用模式 B
確保 XML 格式正確`;

/**
 * Returns the part of the prompt that describes the members, how they talk, and the format of the
 * reply.
 */
export const getGroupDirectorPrompt = (
  members: readonly GroupMemberBrief[],
  { enableMemories }: { enableMemories: boolean },
): string =>
  lines(
    '你負責產生一段多人群聊的 XML 資料。群聊以「你」（使用者）為中心：角色說的每句話，預設都是對「你」說的，或是因「你」而起。',
    describeReplyFormat(enableMemories),
    FORMAT_RULES,
    enableMemories && MEMORY_RULES,
    '- 規則互相衝突時，優先保證 XML 格式正確',
    '【角色】',
    ...members.map(describeMemberForGroupPrompt),
    STORY_RULES,
  );
