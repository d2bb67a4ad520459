import type { Phrasebook } from '../phrasebook';
import { roleQuestionLines } from './roleQuestionLines';
import { koreanPatterns } from './koreanPatterns';
import { lines } from './lines';
import { eventLines } from './eventLines';
import { remarkLines } from './remarkLines';
import { subjectLines } from './subjectLines';

const endsInConsonant = (syllable: string): boolean => (syllable.charCodeAt(0) - 0xac00) % 28 > 0;

export const koreanPhrasebook: Phrasebook = {
  patterns: koreanPatterns,
  answers: { ...remarkLines, ...roleQuestionLines, ...subjectLines },
  ...lines,
  ...eventLines,
  factPatterns: {
    self: /./,
    work: /그려|진행해|빵집을 해|수의사|연구해|선장|시계를 고쳐|차장|여관|로봇|탐정|간호사|조율|정원을/,
    home: /살아|살고|4층|마을/,
    origin: /자라서|아홉 살|태어|5대째/,
    pets: /고양이|강아지|개 세|토끼|앵무새|발효종|거위/,
    family: /누나|언니|오빠|동생|아내|남편|부모|엄마|아빠|딸|아들|친구|할머니/,
    food: /수프|요리|커피|(?<!제)빵|시리얼|유자청|팬케이크|토마토/,
    music: /첼로|레코드|밴드|라디오|소리|피아노|콧노래/,
    hobbies: /배우는데|모으|고치|자전거|목록|만들|수영|체스/,
  },
  mentionsWriting: /읽었어|읽고|읽어야|읽기만|써 ?(주|줘)|쓰는 것|답장|자판/,
  comma: ', ',
  normalize: (text) =>
    text
      .replace(/[머모]해(?=[?？]|$)/g, '뭐해')
      .replace(/^ㄱㅅ/, '고마워')
      .replace(/^안뇽/, '안녕'),
  swapPersons: (text) => `"${text}"`,
  toFirstPerson: (sentence) =>
    sentence
      // If the persona calls the role "you" or "she", "my" refers to the persona's author, who is
      // the user.
      .replace(/^((?:당신|너|그녀?)[은는].*?)(?<![가-힣])내(?= )/, '$1네')
      .replace(/당신은|너는|(?<![가-힣])그녀?[은는]/g, '나는')
      .replace(/당신을|너를/g, '나를')
      .replace(
        /(.)이다(?=\.|$)/,
        (_, last: string) => last + (endsInConsonant(last) ? '이야' : '야'),
      )
      .replace(/[하한]다(?=\.|$)/, '해'),
};
