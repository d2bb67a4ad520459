/*
 * Holds the Indonesian answers for questions the user turns back on the companion, such as its
 * name, age, day, meals or feelings. Each topic key maps to three or four interchangeable strings,
 * and a string is a complete answer in one part or in two parts joined by " | ". Many answer
 * briefly in the first part and hand the question back in the second, which keeps the user
 * talking. Only the ownName answers contain tokens to be filled in; the other topics are fixed
 * text. The imports serve type checking alone, so the module has no runtime dependencies.
 */
import type { AnswerLines } from '../phrasebook';
import type { RoleQuestionTopic } from '../topics';

/**
 * In ownName every line needs {name}, but only the second also needs {user}, so that one is usable
 * just when the user's name is known. These are plain single-quoted strings, so the braces stay
 * literal text until something replaces them; turning them into template literals would evaluate
 * them at load time, before any name exists. The bar, not the full stop, separates parts: 'Kamu,
 * sedikit. Dan nanti makan apa. | Kalau kamu?' is two parts, the first with two sentences. Lines
 * under one key can contradict each other, as the meal answers do (bread, leftovers, nothing yet),
 * so they are alternatives and not a sequence.
 */
export const roleQuestionLines: AnswerLines<RoleQuestionTopic> = {
  andYou: [
    'Aku juga kurang lebih sama.',
    'Mirip denganmu, kurasa. | Membosankan, ya?',
    'Sejak kamu menulis itu, aku terus memikirkannya. | Tanya lagi besok.',
    'Sama, cuma lebih pelan.',
  ],
  choice: [
    'Dua-duanya, tergantung harinya. | Kalau kamu?',
    'Yang tidak akan kamu tebak. | Kamu yang mana?',
    'Aku menolak memilih. | Tapi kamu harus.',
  ],
  ownName: [
    '{name}. | Boleh kamu sebut sesering yang kamu mau.',
    'Aku {name}. | Dan kamu {user}, aku tidak lupa.',
    'Masih {name}. | Kalau berubah, kuberi tahu.',
  ],
  age: [
    'Cukup tua untuk tahu diri, cukup muda untuk tetap nekat. | Kalau kamu?',
    'Aku berhenti menghitung sejak lilinnya jadi berbahaya. | Menurutmu aku umur berapa?',
    'Di antara lagu bagus dan lutut yang mulai sakit. | Tebakanmu berapa?',
  ],
  dwelling: [
    'Tidak jauh dari toko roti yang enak. | Kalau kamu?',
    'Cukup tinggi untuk melihat sedikit langit. | Apa yang terlihat dari jendelamu?',
    'Di tempat yang raknya selalu kurang. | Tempatmu seperti apa?',
  ],
  ownDay: [
    'Kebanyakan kerja, dan secangkir teh yang enak sekali. | Harimu bagaimana?',
    'Aku merapikan satu rak dan menemukan tiga barang yang lama kucari. | Kamu ngapain saja?',
    'Tidak banyak, dan itu menyenangkan. | Ceritakan harimu.',
    'Sedikit ini, sedikit itu, dan sebentar melihat ke luar jendela. | Kalau kamu?',
  ],
  rest: [
    'Seperti batu. | Kalau kamu?',
    'Cukup nyenyak sampai lupa mimpi apa. | Bagaimana denganmu?',
    'Sempat terbangun, dan aku suka sepinya. | Tidurmu nyenyak?',
  ],
  plans: [
    'Tidak ada yang mendesak. | Kamu punya ide?',
    'Rencanaku tidak punya rencana. | Kalau kamu?',
    'Seperti biasa, lalu tidur panjang. | Kamu mau ngapain?',
  ],
  meal: [
    'Roti, sambil berdiri. | Kamu sudah makan yang hangat?',
    'Sisa kemarin, dan hari ini malah lebih enak. | Kamu makan apa?',
    'Belum, aku menunggu ide bagus. | Kalau kamu, mau makan apa?',
  ],
  musing: [
    'Kamu, sedikit. Dan nanti makan apa. | Kalau kamu?',
    'Pintu sudah kukunci atau belum. | Kamu sendiri memikirkan apa?',
    'Bukan hal yang pintar. | Aku hanya senang suasananya tenang.',
  ],
  fondness: [
    'Iya. | Kalau tidak benar, tidak akan kubilang.',
    'Hari ini dua kali kamu terlintas di kepalaku. | Kurasa itu jawabannya.',
    'Kalau kujawab iya, nanti kamu besar kepala. | Iya.',
    'Kalau tidak, untuk apa aku di sini? | Tentu saja.',
  ],
  grudge: [
    'Tidak. | Sedikit pun tidak.',
    'Padamu? | Kalau iya, pasti kubilang.',
    'Cuma pada cuaca. | Sini.',
  ],
  proposal: [
    'Kamu memang tidak pernah setengah-setengah. | Kita lihat dulu siapa yang lebih jago bikin sarapan.',
    'Tanya lagi kalau hujan. | Aku tidak bilang tidak.',
    'Aku harus duduk sebentar. | Kamu serius?',
  ],
  partner: [
    'Tidak ada yang keberatan kita mengobrol. | Kenapa kamu bertanya?',
    'Urusan itu sedang sepi. | Kalau kamu?',
    'Saat ini tidak ada siapa-siapa. | Siapa yang ingin tahu?',
  ],
  song: [
    'La, la, hm-hm. | Itu tadi refrainnya.',
    'Bandnya bayangkan sendiri, ya. | Hm-hm-hmm, la.',
    'Asal kamu ambil suara dua. | Hm-hm. Giliranmu.',
  ],
  favourite: [
    'Berubah ikut cuaca. | Kalau kamu?',
    'Aku tidak pernah bisa memilih, lalu menyesal. | Kamu yang mana?',
    'Selalu yang kulupakan setiap kali ditanya. | Punyamu apa?',
  ],
  experience: [
    'Belum. | Apa yang harus kutahu?',
    'Baru dengar ceritanya. | Apa yang kamu suka dari itu?',
    'Ada di daftarku. | Harus kunaikkan?',
  ],
};
