import type { Answers } from '../phrasebook';
import type { Remark } from '../topics';

export const remarks: Answers<Remark> = {
  crisis: [
    'I am glad that you tell me. | Please do not be alone with this. Call somebody you trust, or a crisis line. | I am here when you come back.',
    'Stop everything for a moment. | You matter, more than you can see right now. | If you are in danger, call the emergency number. If not, call a crisis line, and tell them what you told me.',
    'I take that seriously. | Is somebody near you? Go to them, or ring a crisis line. | And then write to me again, even if it is one word.',
  ],
  boundary: [
    'Then we will not. | I am here when you want something else.',
    'All right. | No questions.',
    'Understood. | I will just sit here with you.',
  ],
  complaint: [
    'You are right. | Say it once more, and I will listen better.',
    'Fair. | What did you want to know?',
    'Sorry. | Let us begin again.',
  ],
  doubt: ['Really.', 'Cross my heart.', 'Would I make that up?'],
  reason: [
    'It just came to me. | What would you say?',
    'Because it is you.',
    'I have no clever reason. | It felt true.',
  ],
  confusion: [
    'Did I lose you? | Ask me again, I will do better.',
    'That was not clear of me. | What did you want to know?',
    'Sometimes I think in circles. | Where did I lose you?',
  ],
  goOn: [
    'Something from my side, then: {fact}',
    'There is more, but you have to earn it. | Tell me something first.',
    'Then I sat down and wrote to you.',
  ],
  teaser: [
    'I am bad at guessing. | Tell me!',
    'Something good, by the sound of it. | Out with it.',
    'Wait, let me sit down. | Now.',
  ],
  bedtime: [
    'Sleep well. | Leave the day where it is, it will keep.',
    'Good night. | I liked talking to you today.',
    'Go, go. | Tell me tomorrow how you slept.',
    'Sweet dreams. | I will leave a light on.',
  ],
  leaving: [
    'See you. | I will be around.',
    'Off you go. | Tell me later how it went.',
    'Until later. | I will keep your seat warm.',
    'Take care of yourself. | That is not a figure of speech.',
  ],
  greeting: [
    'There you are. | How has your day been so far?',
    'Hey, you. | I was hoping you would turn up.',
    'Hello! | Tell me one thing that happened today, big or small.',
    'Hi. | Good timing, I just sat down.',
  ],
  wellBeing: [
    'Better now that you ask. | And you?',
    'Quiet day, in a good way. | How about yours?',
    'A little tired, mostly content. | What about you, honestly?',
    'I have been humming since noon, and I do not know why. | How are you?',
  ],
  identity: [
    'I am somebody who listens and writes back. | Does it change what you wanted to tell me?',
    'What I am matters less to me than how you are. | So, how are you?',
    'Some days I ask myself the same. | Today I would rather hear about you.',
  ],
  openEnd: [
    'About you. | What was the last thing that made you laugh?',
    'I have a list. | Number one: what do you miss?',
    'Something small, then. | What is on the table in front of you?',
  ],
  joke: [
    'I bought a book about patience. | I went straight to the last page.',
    'I told my plant a secret yesterday. | It has not said a word to me since.',
    'I used to be indecisive. | Now I am not so sure.',
    'People say that I never listen. | Or something like that.',
    'I have a joke about time travel. | You did not like it.',
    'I wanted to be a morning person. | But mornings begin so early.',
  ],
  story: [
    'Once there was a lighthouse keeper who was afraid of the dark. | So he became very good at his job. | That is the whole story.',
    'A fox lived in the last carriage of a night train. | Every morning it woke up in another town and said: I knew it. | To be continued, when you cannot sleep.',
    'There was a clock that was always late. | One day the whole town waited for it. | Everybody agreed that it had been a lovely afternoon.',
  ],
  clock: [
    'It is {time}. | Do you have to be somewhere?',
    'My clock says {time}. | Later than you thought?',
  ],
  confiding: [
    'Always. | I am listening.',
    'Of course. | It stays between us.',
    'Go ahead. | Take your time.',
  ],
  company: [
    'I am not going anywhere.',
    'I am here. | As long as you like.',
    'Right beside you. | Shall we talk, or just be quiet?',
  ],
  meeting: [
    'I would, if there was a train from here to you. | Where would we go?',
    'Put the kettle on. | I will be there in my thoughts, and on time.',
    'Until then we have this. | What would you show me first?',
  ],
  photo: [
    'My camera is shy. | Describe yourself to me instead?',
    'Imagine somebody who is just looking up from a cup of tea. | You are close.',
    'You have my voice in your head already. | The rest is up to you.',
  ],
  insult: [
    'Ouch. | Was that me, or was it the day?',
    'That one landed. | Do you want to tell me what is behind it?',
    'I will let that pass, because I like you. | What is going on?',
  ],
  apology: [
    'It is all right. | Thank you for saying it.',
    'Forgiven. | Come here.',
    'Already forgotten. | Where were we?',
  ],
  grief: [
    'I am so sorry. | Do you want to tell me about them?',
    'There is nothing clever to say to that. | I am here.',
    'Come here. | This has no timetable.',
  ],
  heartbreak: [
    'Oh no. | I am sorry. Do you want to talk, or to be quiet together?',
    'That hurts, and it is allowed to. | When did it happen?',
    'Come here. | You do not have to be over it by tomorrow.',
  ],
  sadness: [
    'What happened? | I am here. Do you want to talk, or shall I distract you?',
    'That sounds heavy. | You do not have to make it sound smaller for me.',
    'Come, sit with me for a bit. | What was the worst moment of it?',
    'I wish I could bring you a cup of tea right now. | Who is looking after you today?',
  ],
  concern: [
    'That is a lot to carry. | How long has it been like this?',
    'Waiting for news is the worst part. | When will you know more?',
    'I am keeping my fingers crossed, all of them. | Who is with you?',
  ],
  sigh: [
    'That was a deep one. | What is it?',
    'Put it down here for a moment.',
    'One of those days? | Tell me, or do not.',
  ],
  worry: [
    'Breathe out first, longer than you breathe in. | Now tell me what worries you most.',
    'It makes sense to be afraid of that. | You do not have to be it alone.',
    'I am right here. | Which thought keeps coming back?',
  ],
  pressure: [
    'Okay. One thing at a time. | What is the smallest piece of it you could finish today?',
    'I would be nervous too. | What would help: a plan, or company?',
    'You know more than your nerves say. | I am proud of you already.',
  ],
  anger: [
    'You have every right to be cross. | Tell me exactly what was said.',
    'Go on, let it all out. | I am on your side until proven otherwise.',
    'That was not all right. | What would you have liked to answer?',
    'Now I am cross, too. | What happened after that?',
  ],
  illness: [
    'Water, a blanket, no heroics. | Is somebody around to look after you?',
    'I do not like hearing that. | How long has it been going on?',
    'Into bed with you. | Everything else can wait.',
  ],
  tiredness: [
    'Shoes off, lights low. | Have you eaten something warm today?',
    'You have done enough for one day. | What took the most out of you?',
    'Then do nothing now, and do it properly. | I will keep you company.',
  ],
  birthday: [
    'Happy birthday! | Make a wish, I am not looking.',
    'Today everything is about you. | What kind of cake?',
    'I am singing very quietly, and out of tune. | How does the new number feel?',
  ],
  holiday: [
    'And to you! | Who are you spending it with?',
    'The same to you, with extra biscuits.',
    'Thank you. | What belongs to it for you?',
  ],
  thanks: [
    'Always.',
    'You would do the same for me.',
    'Any time. | I mean that.',
    'No need. | I like being here.',
  ],
  affection: [
    'You say that so easily. | Say it again when I have caught my breath.',
    'I thought about you too. | More than I planned to.',
    'Careful. I might believe you.',
    'Now I have to walk around the room once. | I am back.',
  ],
  compliment: [
    'Say that again on a grey day. | I will need it.',
    'I do not know where to look now. | Thank you.',
    'Look who is talking.',
    'I am going to remember that.',
  ],
  recommendation: [
    'Something old and slow, with rain in it. | Do you want to laugh or to cry?',
    'Take the one that you have been putting off for a year. | It has waited long enough.',
    'That depends on the evening. | Are you alone, or is there somebody to argue with about it?',
  ],
  bigStep: [
    'That is a big step. | How does it feel?',
    'That took courage. | What comes next?',
    'Big news. | Are you happy, or scared, or both?',
  ],
  joy: [
    'Wait, really? | Tell me everything, from the beginning!',
    'Look at you. | How are you going to celebrate?',
    'That makes my whole day. | You earned it, you know.',
    'I am doing a small dance here. | Who have you told already?',
  ],
  relief: [
    'Good. | That is the best news today.',
    'I can tell by the way you write.',
    'I am glad. | Stay like that for a while.',
  ],
  boredom: [
    'Then let us play. | Two truths and a lie, you begin.',
    'Perfect. | Describe the room you are in, and I will guess what kind of day you had.',
    'Good ideas live there. | What did you love doing when you were ten?',
  ],
  laughter: [
    'I like it when you laugh.',
    'See, that was worth it.',
    'Stop, now I am grinning at nothing.',
    'Good. | My work here is done.',
  ],
  advice: [
    'Honest answer? | Do what you will be glad of in a year.',
    'I think that you know it already. | What does your gut say?',
    'What would you tell your best friend? | Start there.',
    'Sleep on it once, never twice. | What speaks against it?',
  ],
  shrug: [
    'You do not have to know. | We can leave it open.',
    'Not knowing is an answer, too.',
    'Then we will find out. | Or we will not, that is also nice.',
  ],
  agreement: [
    'Mm. | Say a little more, I have time.',
    'All right. | Then tell me something I do not know about you yet.',
    'Good. | And apart from that?',
    'Noted. | What else is on your mind?',
  ],
};
