/*
 * Offers Indonesian follow-ups for everyday subjects the user brings up, among them pets, work,
 * food, travel and money. A subject key selects an array of exactly three strings, any one of
 * which serves as the full reply, in a single part or in two parts around " | ". Nearly all of
 * them ask something, so the reply returns the conversation to the user instead of closing it. No
 * string here contains a token in braces, so the text is complete as it stands. As the imports are
 * types only, the module amounts to one constant object created on load.
 */
import type { AnswerLines } from '../phrasebook';
import type { SubjectTopic } from '../topics';

/**
 * The wording stays general because a key tells only the subject, not what was said about it. The
 * films lines speak of 'itu' without a title, and the pets lines fit whatever animal is meant.
 * Where the mood is uncertain, a line leaves both readings open: friends has 'Atau aku salah
 * tangkap?' after a cheerful guess, and money asks whether things are serious or merely annoying.
 * New lines need the same openness. The annotation makes the compiler check keys and values
 * against AnswerLines for SubjectTopic. Importers share these arrays, so sorting or splicing one
 * in place would change it for all of them; copy it first.
 */
export const subjectLines: AnswerLines<SubjectTopic> = {
  pets: [
    'Jadi siapa bosnya di antara kalian? | Jujur, ya.',
    'Aku ingin kenalan. | Ada kebiasaan buruk?',
    'Hewan tahu siapa yang baik padanya. | Bagaimana kalian bertemu?',
  ],
  romance: [
    'Oke, sekarang perhatianku penuh. | Orangnya seperti apa?',
    'Lalu apa kata hatimu? | Bagian yang masuk akal dilewati saja.',
    'Ceritakan satu hal kecil tentangnya yang cuma kamu yang tahu.',
  ],
  family: [
    'Keluarga, ya. | Hubungan kalian bagaimana, versi jujurnya?',
    'Kalau kutanya mereka, apa yang akan mereka bilang tentangmu?',
    'Kamu paling mirip siapa? | Aku punya tebakan.',
  ],
  friends: [
    'Punya teman baik itu sudah setengah minggu yang bagus. | Sudah kenal berapa lama?',
    'Kalau sedang bersama, kamu seperti apa?',
    'Syukurlah ada orang seperti itu. | Atau aku salah tangkap?',
  ],
  work: [
    'Siapa yang membuat harimu di sana lebih ringan?',
    'Kalau kamu jadi bos sehari? | Apa yang pertama kamu ubah?',
    'Kalau pulang, itu kamu tinggal di sana, atau ikut ke rumah?',
  ],
  study: [
    'Jelaskan seolah aku berumur tujuh tahun. | Begitu cara paling cepat ingat.',
    'Sudah sampai mana? | Satu halaman pun dihitung.',
    'Ada bagian yang diam-diam kamu suka?',
  ],
  food: [
    'Aku jadi ikut lapar. | Kalau tidak perlu menghitung kalori, kamu mau makan apa?',
    'Makan dulu, curhat belakangan. | Manis atau asin?',
    'Wanginya hampir sampai ke sini. | Cukup untuk berdua?',
  ],
  music: [
    'Lagu apa yang sedang berputar di kepalamu?',
    'Orang bisa dinilai dari lagu yang dinyanyikannya di dapur. | Kamu menyanyi apa?',
    'Putarkan satu untukku, satu saja. | Yang mana?',
  ],
  films: [
    'Jangan bocorkan akhirnya. | Layak begadang?',
    'Siapa favoritmu di situ? | Itu bisa mengungkap banyak hal.',
    'Kamu ingin itu berakhir, atau terus selamanya?',
  ],
  travel: [
    'Dekat jendela atau lorong? | Pikirkan baik-baik.',
    'Sudut mana yang pertama kamu tunjukkan padaku?',
    'Aku ada di kopermu, di antara kaus kaki. | Mulai dari mana?',
  ],
  home: [
    'Tempat baru harus menghafal langkah kakimu dulu. | Sejauh ini sudut mana yang paling kamu suka?',
    'Apa yang terlihat dari jendela?',
    'Sudah terasa seperti rumah, atau kamu masih seperti tamu?',
  ],
  weather: [
    'Di sini langitnya belum bisa memutuskan. | Cuaca memengaruhi suasana hatimu?',
    'Cuaca untuk keluar, atau untuk di rumah saja?',
    'Aku suka orang yang memperhatikan langit. | Langitnya sedang apa?',
  ],
  sport: [
    'Membacanya saja kakiku pegal. | Bagaimana rasanya setelah selesai?',
    'Sementara itu kepalamu memikirkan apa?',
    'Sendirian, atau ada yang ikut?',
  ],
  money: [
    'Benda setipis itu berisik sekali. | Sungguh gawat, atau cuma menyebalkan?',
    'Kalau itu bukan masalah, apa yang pertama kamu lakukan?',
    'Tidak ada yang benar-benar mengajari kita soal itu. | Apa yang paling kamu khawatirkan?',
  ],
  upcoming: [
    'Rencananya bagus. | Apa yang paling kamu tunggu?',
    'Bagus. | Nanti ceritakan bagaimana hasilnya, ya.',
    'Semoga lancar. | Sebelum itu masih banyak yang harus diurus?',
  ],
};
