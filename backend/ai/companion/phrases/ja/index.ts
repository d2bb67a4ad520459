import type { Phrasebook } from '../phrasebook';
import { roleQuestionLines } from './roleQuestionLines';
import { japanesePatterns } from './japanesePatterns';
import { lines } from './lines';
import { eventLines } from './eventLines';
import { remarkLines } from './remarkLines';
import { subjectLines } from './subjectLines';

export const japanesePhrasebook: Phrasebook = {
  patterns: japanesePatterns,
  answers: { ...remarkLines, ...roleQuestionLines, ...subjectLines },
  ...lines,
  ...eventLines,
  factPatterns: {
    self: /./,
    work: /描いている|番組をやって|パン屋|獣医|研究して|船長|時計を直して|車掌|宿をやって|ロボット|探偵|看護師|調律|庭を世話/,
    home: /住んで|四階|住みつい|町/,
    origin: /育って|九歳|生まれ|五代/,
    pets: /猫|犬|うさぎ|インコ|パン種|ガチョウ/,
    family: /姉|妹|兄|弟|妻|父|母|両親|娘|息子|親友|祖母/,
    food: /スープ|料理|コーヒー|パン(?!職人)|シリアル|マーマレード|ホットケーキ|トマト/,
    music: /チェロ|レコード|バンド|ラジオ|音を集め|ピアノ|鼻歌/,
    hobbies: /習って|集めて|直している|自転車|リスト|作って|泳ぐ|チェス|ためて/,
  },
  mentionsWriting: /読んだ|読んじゃ|読まなきゃ|読みたい|書い|書く|キーボード/,
  comma: '、',
  normalize: (text) => text,
  swapPersons: (text) => `「${text}」`,
  toFirstPerson: (sentence) => {
    // If the persona calls the role "she", "you" means the user.
    const role = /^彼/.test(sentence) ? /彼女|彼/ : /あなた|君|彼女|彼/;
    if (!role.test(sentence)) return sentence;
    return sentence.replace(new RegExp(`${role.source}|私|僕|俺`, 'g'), (word) =>
      /[私僕俺]/.test(word) ? '君' : '私',
    );
  },
};
