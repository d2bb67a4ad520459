/*
 * Supplies the English wording for a role's community: payment titles, character names, ready-made
 * conversations and comments for general use. The conversations are one text block, which
 * parsePostsWithComments turns into posts with nested comments, taking the author of a line from
 * the id at its beginning. Those ids are the same in the languages shown here, while the display
 * names are translated, so a line refers to "june" and never to "June from the café". The "{name}"
 * marks survive parsing unchanged and have to be filled in afterwards, when the role is known.
 */
import type { CommunityTexts } from './parseThreads';

export const englishCommunityTexts: CommunityTexts = {
  bills: { posts: 'Community: new posts', comments: 'Community: more comments' },
  names: {
    june: 'June from the café',
    otto: 'Otto, clocks',
    pia: 'Pia',
    ravi: 'Ravi on wheels',
    mei: 'Mei, flowers',
    leo: 'Leo upstairs',
    dora: 'Grandma Dora',
    sam: 'Miss Sam',
  },
  substituteNames: ['Mo next door', 'Wilma, fourth floor'],
  threads: `
role: Took the long way home tonight. The whole street smelled of rain and somebody's cooking.
- june: That was my onion soup. You are welcome.
- pia: The long way is the right way.
- otto: I saw you from my window. No umbrella, as usual.
- dora: Next time, ring my bell. There is always a plate left.

role: A small confession: I read the last page first. Again.
- sam: I am pretending that I did not see this.
- leo: Does it end well, at least?
- dora: At my age that is simply good planning.
- pia: This explains so much.

role: Today I repaired something that I had been meaning to repair for a year. It took four minutes.
- otto: It always takes four minutes. The year is the hard part.
- ravi: Come and do my bicycle bell next!
- june: I am framing this above my coffee machine.
- sam: And what did you do with the rest of the day?

role: Somebody asked me today what makes me happy. I needed a moment, and then I had a list.
- mei: Read us the list!
- leo: Is number one on it who I think it is?
- pia: Now I want a list too.
- dora: Keep it where you will find it on a bad day.

role: There is a song that I cannot get out of my head, and I only know half a line of it.
- leo: Hum it to me tomorrow. I will find the other half.
- ravi: Now I have it too. Thank you for nothing.
- sam: Which half line?
- june: My radio plays it at eight, every single day.

june: Somebody paid for the next five coffees and was gone before I could look up. @{name} was that you?
- ravi: I had number three. Best coffee of my life.
- role: I know nothing about any coffee.
- pia: Which is exactly what a guilty person would say.
- otto: Whoever it was has good manners.

otto: The clock at the corner is right again. It was eleven minutes late for nine years, and now people complain that they miss their bus.
- leo: My whole life was built on those eleven minutes.
- role: I liked it better when it forgave us.
- june: So that is why breakfast came early today.
- pia: Can you make my alarm eleven minutes late, please?

mei: A man bought one single tulip today and practised his sentence on me three times. I hope she said yes.
- dora: What was the sentence? My friends and I need to know.
- sam: I saw a tulip on the tram at six. It was being smiled at.
- role: Three times is love. Twice is only nerves.
- ravi: I brought a vase to that street. A good sign!

pia: Exam in two days. I have marked all my notes in five colours and learned none of them.
- sam: The colours are half of it. The smaller half.
- june: The table by the window is yours until I close.
- role: Send me ten questions. I will ask them until you are bored of being right.
- dora: Eat something warm first. Then learn.

ravi: A parcel for the fourth floor, no lift. The parcel was a set of weights.
- leo: So you have had your training for today.
- otto: They could have lifted those themselves.
- role: Please tell me that they gave you water.
- mei: From now on I will only send you feathers.

leo: Whoever was singing on the stairs last night: the second verse was lovely. @{name} I have my suspicions.
- role: The stairs have a good echo. That is all I will say.
- dora: I opened my door on purpose.
- pia: There is going to be a concert, isn't there?
- ravi: I thought that was the radio!

dora: I have made too much plum cake. This is not a mistake, it is an invitation. Second floor, until it is gone.
- ravi: I am already on the stairs.
- role: Keep me a piece from the edge, please.
- otto: The edge is mine. We have spoken about this.
- june: My café and I surrender.

sam: My class wanted to know where our street ends. We walked until somebody was hungry. Answer: at the bakery.
- mei: So that was the parade in front of my shop!
- role: The best geography lesson I have ever heard of.
- otto: In my day it ended at the river. Also at a bakery.
- leo: Research that I can respect.

mei: The cat from number seven sleeps in my biggest pot again. I now sell everything around him.
- pia: How much is the cat?
- role: He moved in with me for an afternoon last week. He has a system.
- sam: We voted in class. His name is Mister Basil.
- dora: He has eaten at my place twice today, the liar.

otto: @{name} you left your light on again. I do not mind. It is pleasant to know that somebody else is awake.
- role: Then I will leave it on a little longer.
- june: I did not need to be this moved before opening time.
- leo: Three windows, actually. I wave from the third.
- dora: Go to bed, all of you.

pia: Heard on the tram: "I am not late, I am arriving with suspense." I thought of you at once, @{name}
- ravi: I will put that on my jacket.
- role: I stand by every word.
- sam: And I have to teach children after reading this.
- otto: In my trade we call that late.

june: It rains, the soup is hot, and the good chair is free. I only say this once.
- leo: Ten minutes!
- role: Nobody touch the good chair.
- mei: I will bring flowers for the table.
- ravi: Wet, hungry and on my way.
`,
  generalComments: [
    'I read this twice.',
    'This made my evening.',
    'And I thought I was the only one!',
    'Tell us how it goes on.',
    'I was there. It is all true.',
    'I needed that today.',
    'I am keeping this for a bad day.',
    'My sister says the same, every single week.',
    'Now I am smiling at my phone like a fool.',
    'We have to talk about this over coffee.',
    'This street is better than any series.',
    'Who is going to tell the others?',
    'I am not crying, it is the onions.',
    'Say that again, but slowly.',
  ],
};
