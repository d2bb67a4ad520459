import { replaceWords } from '../phrasebook';
import type { Phrasebook } from '../phrasebook';
import { roleQuestionLines } from './roleQuestionLines';
import { chinesePatterns } from './chinesePatterns';
import { lines } from './lines';
import { eventLines } from './eventLines';
import { remarkLines } from './remarkLines';
import { subjectLines } from './subjectLines';
import { toTraditional } from './chineseScripts';

export const traditionalChinesePhrasebook: Phrasebook = {
  patterns: chinesePatterns,
  answers: { ...remarkLines, ...roleQuestionLines, ...subjectLines },
  ...lines,
  ...eventLines,
  factPatterns: {
    self: /./,
    work: /^(你|我)(替|主持|開了|在.+開|照顧|修|是.+(獸醫|船長|船|車掌|偵探|護理師|機器人)|在.+(研究|修鐘))|工作/,
    home: /住在|四樓|小鎮|合租|地面|民宿/,
    origin: /長大|九歲|離島|五代|出生/,
    pets: /貓|狗|犬|兔|鸚鵡|酸種|(?<!天)鵝/,
    family: /[姊姐妹兄弟爸媽]|父母|結婚|外婆|女兒|兒子/,
    food: /做菜|湯|咖啡|麥片|麵包(?!師)|鬆餅|柑橘醬|煮飯|番茄/,
    music: /大提琴|唱片|樂團|收音機|聲音|鋼琴|哼歌/,
    hobbies: /學|收集|修一艘|騎|清單|做了|游泳|下棋/,
  },
  mentionsWriting: /讀了|讀這|再讀|訊息|鍵盤|打字|寫下/,
  comma: '，',
  normalize: toTraditional,
  swapPersons: (text) => replaceWords(text, { 我: '你', 你: '我', 妳: '我' }, ''),
  toFirstPerson: (sentence) => {
    const persona = toTraditional(sentence);
    // In a persona, "you" usually means the role. But if the persona calls the role "she", "you"
    // means the user.
    const isOfYou = /[你妳]/.test(persona) && !/^[她他]/.test(persona);
    const role = isOfYou ? '[你妳]' : '(?<![其吉])[她他](?!人)';
    // If the persona calls the role "you" or "she", "I" is the persona's author, who is the user.
    return new RegExp(role).test(persona)
      ? persona
          .replace(new RegExp(`${role}|我`, 'g'), (word) => (word === '我' ? '你' : '我'))
          .replace(/^我，/, '我')
      : persona.replace(/(?<=只(對|愛|喜歡|聽))我/g, '你');
  },
};
