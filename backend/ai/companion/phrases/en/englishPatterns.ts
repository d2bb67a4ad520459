import type { LanguagePatterns } from '../phrasebook';

export const englishPatterns: LanguagePatterns = {
  topics: {
    crisis:
      /\b(kill(ing)? myself|suicid\w+|end (my life|it all)|(want|going|wanna) (to )?die|(hurt|cut)(ting)? myself|(don'?t|do not|no longer) (want|wanna) (to )?(live|be here|wake up))\b/i,
    boundary:
      /\b((don'?t|do not|rather not) (want|wanna|talk|feel like)( to)?( talk)? ?(about (it|that)|talking|now)|leave me alone|never mind|forget it|drop it|stop (it|asking)|none of your business)\b/i,
    complaint:
      /(^wtf|(dumb|stupid|weird|strange)(est)? (thing|answer|question)|not (what i (asked|meant|said)|an answer)|answer (me|my question)|you (always|already|just) (say|said|ask|asked|told me) (that|this|so)|you('re| are) not (listening|making sense)|(doesn'?t|does not|makes? no) (make )?sense|you (don'?t|never) (ask|listen|understand|get it)|why (don'?t|didn'?t|won'?t|aren'?t) you (answer|reply|respond|text|writ))/i,
    doubt: /^(oh )?(really|seriously|for real|are you sure|honestly|you sure)( now)?\s*\?+$/i,
    reason: /^(but |and )?(why|how come)( (not|is that|so))?\s*\?*$/i,
    confusion:
      /what did you (just )?say\s*\??$|^((can|could) you |please )?(say|repeat) that( again)?\b|^(what|huh|hm|eh|sorry|pardon|wdym|what do you mean)\s*\?+$/i,
    goOn: /^((and|so) (then|what)|go on|(come on,? )?tell me|tell me (more|something (new|interesting|i don'?t know))|continue|what happened( then| next)?|and|another( one)?|one more)\s*[?.!]*$/i,
    teaser:
      /^(guess (what|who|where)\b|you won'?t believe|you'?ll never guess|i have (some )?news|big news)/i,
    andYou:
      /^((and|(what|how) about) )?(you|u|yours|yourself)\s*\?*$|^wbu\b|^.{1,30}([,.!]| and|(what|how) about) ?(you|u|yours|yourself)\s*\?+$/i,
    choice: /^(?!.*\b(i|my)\b).{2,40}\bor (?!not\b|what\b|so\b).{2,30}\?+$/i,
    ownName:
      /\b(what('s| is) your (full |real |first |last )?name|what (should|can|do) i call you)\b/i,
    age: /\bhow old (are|r) (you|u)\b|\b(what('s| is) )your age\b/i,
    dwelling: /\b(where (do|are) (you|u) (live|living|based)|where('s| is) your (home|place))\b/i,
    ownDay:
      /\bwhat (did you (do|get up to)|have you been (doing|up to))\b(?! (to|with|about|when|if)\b)/i,
    rest: /\b(did|have) you (sleep|slept)\b|\bhow did you sleep\b/i,
    plans:
      /\b(what are you (doing|up to)|are you (free|(doing|up to) anything)|(any|your) plans)\b.{0,15}\b(tonight|tomorrow|later|weekend|holidays|christmas)\b/i,
    meal: /\b(have you (already )?(eaten|had (breakfast|lunch|dinner))|did you (eat|have (breakfast|lunch|dinner))|what (are you (eating|having|cooking)|did you (eat|cook|have for)))\b/i,
    musing: /\b(what are you thinking( about| of)?\s*\?*$|what('s| is) on your mind)/i,
    fondness:
      /\b(do|did|will|would|are|have) you ((even|still|really|actually|also|ever|always) )*(love|like|miss(ed)?|think(ing)? (of|about)|care about) me\b|\b(like|love|miss) me\s*\?+$/i,
    grudge:
      /\bare you (still |really )*(mad|angry|cross|upset|annoyed)( (at|with) me)?\s*\?|\b(am i|i'?m|i am) (being |too |so )*(annoying|bothering|boring)( you)?\s*\?/i,
    proposal:
      /\b(marry me|be my (girl|boy)friend|go out with me|(go on )?a date with me|date me)\b/i,
    partner:
      /\bare you (single|married|taken|seeing (anyone|anybody|someone)|in a relationship)\b|\bdo you have a (girlfriend|boyfriend|husband|wife|partner)\b/i,
    song: /\b(sing (me|us|for me|something|a song)|can you sing)\b/i,
    favourite:
      /\byour (all.time )?favou?rite\b|\bdo you have a favou?rite\b|\b(what|which) .{0,25}do you (like|love)( (the )?(most|best))?\s*\?*$/i,
    experience:
      /\bdo you (have|own) (an? |any )?(?!minute|moment|sec|time|idea|advice|tips?|plans?|questions?|to\b|something|anything|suggestions?)\w+|(?<!how long )\bhave you (ever |already )?(been|seen|read|heard|tried|watched|played|visited)\b|\bdo you know (?!how|what|why|if|that|when|where|who|me\b|my\b|any|a\b)/i,
    selfDoubt:
      /\b(am i|do you think (i'm|i am)|i'm) (just |really |being |that |so |such )*(too \w+|an? (bad|terrible|horrible) \w+|an? (failure|burden|mess|idiot)|the problem|lazy|ugly|fat|stupid|dumb|weird|crazy|boring|selfish|difficult|needy|pathetic|weak|hopeless|overreacting|not \w+ enough)\s*(, right)?\?|\bi('m| am) (just |really |so |such )+(an? )?(idiot|failure|burden|stupid|dumb|ugly|fat|pathetic|useless)\b|\b(what('s| is) wrong with me|(was|is) (it|this|that) (all )?my fault|did i do (something|anything) wrong)\b/i,
    bedtime:
      /\b((have|need|got|gotta) (to )?(get|be|wake) up early|g(ood)?[ -]?night|nighty|sweet dreams|z{3,}|(?<!\b(not|you|i|to) |n't )sleep (well|tight)|going to (try to )?sleep|(go(ing)?|off|head(ing)?|time) (to|for) (bed|sleep)|\bi (should|must|need to) sleep)\b|^night( night| babe| baby| love| honey| dear)?[.! ]*$|😴/i,
    leaving:
      /\b((?<!\b(say|said|saying) )(good)?bye|farewell|(?<!to )see (you|ya)\b|cya|talk (to you )?(later|soon|tomorrow)|ttyl|brb|have a (nice|good|great|lovely) (day|night|evening|weekend|one)|(have|got|need|gotta) (to )?(go|run)( now)?([.!]*$|,))/i,
    greeting:
      /^((babe|baby|honey|dear),? )?(i'?m )?(back|home)( now)?[.!]*$|^(omg )?(hola|bonjour|ciao|hi+|hello+|he+y+|hiya|yo|greetings|(good )?(morning|afternoon|evening)|(it'?s )?nice to meet you)\b[^?]{0,14}$/i,
    wellBeing:
      /how are you|are you (ok(ay)?|alright|all right|fine|good)\s*\?*$|how('s| is| was) (it going|(your |the )?(day|week|weekend|work|school|job|shift|evening)|life)|how was \w+|what('s| are) you (all |guys )?(up to|doing)|what('s| is) up\b|how do you feel(?! about)/i,
    identity:
      /\bare (you|u) (even |really |just )*(real|human|an? (real )?(person|human|bot|robot|machine|computer|program|ai))\b|\b(you'?re|you are) (only |just )?an? (ai|bot|robot|machine|program)\b|\b(chat ?gpt|language model|wish you were (real|here)|you'?re (human|real)|just a (script|bot|program)|this app)\b|^what can you do\s*\?*$|^what are you\s*\?*$|\bwho (made|built|programmed) you\b/i,
    openEnd:
      /\b(talk about something else|change the (subject|topic)|another topic)\b|what (should|shall|can|do) we (talk about|do)|say something|talk to me|(ask|tell) me (a question|something|anything)$|i don'?t know what to (say|write|talk about)/i,
    joke: /\b(tell (me|us) a joke|(any|another|know a|one more) jokes?|make me laugh|something funny)\b/i,
    story: /\b(tell (me|us) a (\w+ )?story|a poem|entertain me)\b/i,
    clock:
      /what (time|day|date) is (it|today)|what('s| is) (the time|the date|today'?s date)|how late is it/i,
    confiding:
      /^(can|could|will) you help me( with something)?\s*\?*$|\b(got|have) a (minute|moment|sec\w*)\b|\b(can|may|could) i (tell|ask) you\b|i have to tell you something|want to (hear|know) something/i,
    company:
      /^(you (still )?(there|here)|hello+|hey+|hi)\s*\?|\b(any(one|body) (there|here|around|awake)|can you hear me|stay (with me|on the (line|phone))|keep me company|don'?t (go|leave|hang up)( me)?\b|be here for me|can we be friends|(are|will) you (still )?(there|here)( for me)?\b)/i,
    meeting:
      /\b(can|could|will|would|when can|do) you (come|visit|meet)\b|(come over|meet (me|up)|(can|when can) we meet|see you in person)\b/i,
    photo:
      /what do you look like|(send|show) (me )?(a |your |another )?(photo|picture|pic|selfie|face)/i,
    insult:
      /\b(fuck (you|off)|shut up|screw you|i hate you|you('re| are)? (so |really |such an? |an? |just )*(stupid|idiot|dumb|boring|useless|annoying|ugly|creepy|liar|moron|asshole|bitch))\b/i,
    apology:
      /\b((i'?m|i am|^) ?((so|really|very|truly) )*sorry|(^|\bi (do |want to |really )?)apologi[sz]e|my fault|forgive me)\b/i,
    grief:
      /\b((?<!\b(phone|battery|laptop|car|computer|app) (just |has )?)(died|is dead)(?! (of )?laugh)|funeral|passed away|lost (someone|somebody)|lost my (mum|mom|mother|dad|father|wife|husband|son|daughter|baby|cat|dog|grand\w+|friend))\b/i,
    heartbreak: /\b(br[eo]ke? ?up|dumped|my ex|divorc\w+|cheated on|left me|rejected me)\b|💔/i,
    sadness:
      /\b(cheer me up|(it|this|that)('s| is| was) (so |really |very |been )*(hard|tough|rough)(?! to\b)|sad(?! (songs?|music|movies?|films?|books?|stor\w+|ending)\b)|cry(ing)?|cried|lonely|alone|(?<!\b(back|head|neck|knee|foot|leg|arm|stomach|throat|tooth) )hurts|hurt me|(awful|terrible|horrible)(?! at\b)|(bad|hard|rough) (day|week|news|grade|mark)|(got|was|been) (fired|laid off|robbed)|lost my job|accident|(nobody|no one) (understands|likes|loves|cares|wants)|upset|depress\w+|disappointed|guilty|ashamed|regret|hopeless|pointless|meaningless|(feel|feeling) (so |really |just |completely )?(empty|numb|invisible|lost|nothing)|(nobody|no one) (notices|listens|asks)|(not|n't) (really |very |so |that |too |doing )*(happy|okay|fine|well|(great|good)(?! at\b))|worthless|miss (my|him|her|them|home)|failed)\b|[😢😭😞😔🥺]/iu,
    concern:
      /(?<!\b(work|job|nurse|doctor|shift)\b.{0,30})\b(in|to|from) (the )?hospital\b|\b(surgery|diagnos\w+|cancer|tumou?r|the (vet|doctor)(?!.*\b(fine|ok|okay|healthy|good|better)\b)|test results|(not|won'?t|doesn'?t|stopped|hardly|barely) eat(ing|s)?|my (?!head|stomach|back|throat)\w+ (\w+ )?(is|has been|was|keeps|got) (\w+ )?(sick|ill|throwing up|vomiting|limping|in pain))\b/i,
    sigh: /^(ugh+|argh+|sigh|meh|oof|\*sighs?\*)[.!]*$|\b((late|delayed|cancell?ed|broken|stuck) again|missed (the|my) (bus|train|flight)|stuck in traffic|waiting for \w+ (minutes|hours))\b/i,
    worry:
      /\b(what if|(will|gonna|going to) kill me|i'm (so )?(dead|screwed|in trouble)|(might|gonna|going to|will) fail|anxi\w+|worr(y|ied)|scared|afraid|terrified|panic\w*|frightened|nightmares?)\b/i,
    pressure:
      /\b(stress\w*|nervous|overwhelmed|too much to do|(?:exams?|deadlines?|interviews?|presentation)(?<!\b(?:passed|got|after)\b.{0,60}))\b/i,
    anger:
      /\b(angry|furious|annoy(ed|ing)|(?<!\byou(?:'d| would| will|'ll)? )hate (him|her|them|it|this|that|my|when|being|everything|people)|unfair|rude|mad at|sick of|yell(ed|s|ing)?|told me off|scolded|shout\w*|humiliat\w+|insulted|critici[sz]es?|ignored|bull(y|ied)|argu(ed|ing|ment)|fight with|fought|lied to|(?<!\bi )(never|doesn'?t|don'?t|won'?t) (listen|care|understand))\b|[😡🤬😤]/iu,
    illness:
      /\b((sea)?sick|ill|headache|migraine|(back|head|neck|knee|foot|leg|arm|stomach|throat|tooth) hurts|(broke|hurt|twisted) my \w+|injured|fever|a cold|the flu|pain|cough\w*|throw(ing)? up)\b|[🤒🤧]/iu,
    tiredness:
      /\b(tired|(so|really|very|super|crazy) busy|busy day|exhausted|sleepy|worn out|burn(ed|t) out|long day|overtime|(can'?t|couldn'?t|cannot) sleep|insomnia)\b|🥱/i,
    birthday:
      /(it'?s|today is|tomorrow is) my birthday|my birthday (is|was) (today|tomorrow|yesterday)|i('m| am)? (turned|turn|turning) \d+/i,
    holiday:
      /\b(merry (christmas|xmas)|happy (birthday|new year|easter|holidays|halloween|thanksgiving|valentine\w*))\b/i,
    thanks:
      /\b((that|it) help(s|ed)|thanks|thank you|thx|gracias|merci|appreciate (it|that|you))\b|🙏/i,
    affection:
      /(?:^|\b(?:i|and|but|so|really|still|just|also) (?:\w+ )?)(?<!n't |\bnot |\bnever )(?:love|miss(?:ed)?|like|adore|need) you\b|\b(kiss(es)?|hugs?)\b|[❤😍🥰😘💕]/iu,
    compliment:
      /\b(you('re| are)|that('s| is| was| sounds)) (so |really |very |the |such an? |an? |quite )*(sweet|kind|nice|cute|funny|lovely|beautiful|wonderful|amazing|great|best|good|smart|clever|adorable|interesting|cool|awesome)\b(?! (idea|point|question|thing))/i,
    recommendation:
      /\b(recommend\w*|suggest\w*|what should i (watch|read|listen|cook|eat|play)|any good (films?|movies?|books?|songs?|shows?|series))\b/i,
    bigStep:
      /\b(quit (my|the) job|gave notice|resigned|pregnant|engaged|getting married|moving (abroad|out)|having a baby|came out to)\b/i,
    joy: /\b(happy|(great|good|amazing) news|excited|passed|promot(ed|ion)|got (the|a new|an?) (job|offer|prize|raise)|finally|celebrat\w+|got into|accepted|(i|we) won|yay|proud|so good(?!\s*\?)|best day|i did it|we did it|nailed it)\b|[🎉🥳🎊]/iu,
    relief:
      /\b(vet|doctor)\b.*\b(fine|ok|okay|healthy)\b|\b(he|she|it|they)('s| is|'re| are) (fine|okay|ok|better)( now| again)?[.!]*$|\b(was|just|only) (joking|kidding)\b|\b(it|that) was (really |so )?(nice|lovely|fun)\b|\b(feel(ing)?|am|i'm) (a (lot|bit|little) |much )?(better|relieved|calmer|okay now|fine now)\b/i,
    boredom: /\b(bored|boring|nothing to do|play (a )?game|let'?s play|kill time)\b/i,
    together:
      /\blet'?s\b|^(wanna|want to) (?!know|hear|die|cry|sleep)|\b(can|could|shall|should|would) we\b|\b(run away|come) with me\b/i,
    plea: /^(please,? |(can|could|will|would) you (please )?)*((remind|wake|teach|show|make|bring|buy|cook|draw) me|help me \w+)\b|^(please,? |just |then )*(don'?t (?!know|care|think|want|have|like|feel|understand|get|really|mind)|promise|prove|let (me|go)|say it|trust me|wait|stay|calm down|be (careful|honest|nice|quiet))\b[^?]*$/i,
    laughter: /\b((ha){2,}h?|(he){2,}|lol|lmao|rofl)\b|[😂🤣😆😹]/iu,
    advice:
      /\b((what|how) (should|shall|can|do) i (do|say|handle|tell)\b|what would you (do|say)\b(?! (on|at|with)\b)|should i|any (advice|tips|ideas)|(give me|need) (some |an? |your )?(advice|tips|help)|help me|how (can|do) i)\b/i,
    shrug:
      /^(well,? |um,? )?(i |i'?m )?((don'?t|do not) know|dunno|idk|no idea|not sure|whatever)\b.{0,10}$/i,
    agreement:
      /^((oh|ah|ok(ay)?|haha|wow),? )?(yes|yeah|yep|yup|sure|ok(ay)?|alright|right|true|exactly|h?m+|uh ?huh|no|nope|nah|maybe|not really|fine|(that'?s )?(a )?(good|great|nice)( idea| point)?|cool|wow|i (guess( so)?|see)|(that'?s )?true|(it'?s )?(ok(ay)?|fine|alright),? i guess|makes sense|sounds (good|nice|great|fun)|aww+|fair( enough)?|got it|will do|no problem|you('re| are) right|i('ll| will) (try|do that|think about it)|👍)[.! ]*$/i,
    pets: /\b(cats?|dogs?|pupp(y|ies)|kittens?|pets?|hamster|rabbit|parrot)\b/i,
    romance:
      /\b(a date|(like|met) (someone|somebody)|crush|thinking (about|of) (her|him)|(girl|boy)friend|husband|wife|fianc\w+|in love|kissed|flirt\w*|wedding|tinder)\b/i,
    family:
      /\b(mum|mom|mother|dad|father|parents?|sister|brother|grand(ma|pa|mother|father)|son|daughter|family|uncle|aunt|cousin)\b/i,
    friends: /\b(my (best )?friends?|a friend|roommate|flatmate)\b/i,
    work: /\b(work(ing|ed)?|job|boss|office|colleagues?|cowork\w+|meetings?|clients?|customers?|shift)\b/i,
    study:
      /\b(school|class(es)?|homework|college|university|teacher|professor|essay|thesis|study(ing)?|studied|lesson|course)\b/i,
    food: /\b(hungry|dinner|lunch|breakfast|cook(ing|ed)?|bak(ing|ed)|coffee|tea|cake|pizza|pasta|soup|bread|pancakes?|noodles|rice|salad|sandwich|chocolate|snacks?|eat(ing)?|ate|recipe)\b/i,
    music: /\b(music|songs?|concert|album|guitar|piano|band|playlist|sing(ing)?)\b/i,
    films:
      /\b(movies?|films?|series|netflix|anime|books?|novel|reading|games?|gaming|episode|manga)\b/i,
    travel:
      /\b(trip|travel\w*|holidays?|vacation|flight|airport|train|beach|mountains?|abroad|the sea|hotel)\b/i,
    home: /\b(moved|moving|apartment|flat|my (new )?(room|house|place)|landlord|furniture)\b/i,
    weather:
      /\b(weather|rain(s|ing|y|ed)?|snow(s|ing|ed)?|sunny|storm|(too|so|really) (hot|cold)|freezing|cold outside)\b/i,
    sport:
      /\b(gym|run(ning)?|jog\w*|yoga|climb\w*|hik(e|ing)|swim(ming)?|football|soccer|tennis|work ?out|cycling|bike)\b/i,
    money: /\b(money|rent|bills?|salary|expensive|(i'm|am) broke|debts?|savings?)\b/i,
    upcoming:
      /\b(tomorrow|tonight|next (week|weekend|month|year|spring|summer|autumn|fall|winter)|(i|we)('ll| will| want to| wanna| hope to| plan to)|(i'm|i am|we're|we are) (going|planning) to|i (start|leave|fly) (in|on))\b/i,
  },
  negatedFeelings:
    /\b(not|isn't|wasn't|aren't|never) (really |that |very |so |too )*(an? )?(sad|angry|mad|scared|afraid|worried|anxious|tired|sick|stressed|nervous|upset|lonely|bad (day|week)|hungry)\b|\b(no|(can'?t|cannot|don'?t|do not|never) (have|had|keep)( any| an?)?) (cats?|dogs?|pets?)\b|\b(want(ed)?|wish i had|would love|'d love)( to have| to get)? an? (\w+ )?(cat|dog|pet|puppy|kitten)\b/gi,
  isQuestion:
    /\?\s*$|^tell me (more |something )?(about|a secret)|^(so |and |but )?(what|who|where|when|why|how|which|do|does|did|are|is|can|could|would|will|have you)\b/i,
  addressesRole: /\b(you|your|yours|yourself|u)\b/i,
  mentionsUser: /\b(i|i'm|i'd|i've|my|mine|myself|we|our)\b/i,
  asksToCall: /\b(can|may|could|shall) i (call|ring|phone) you\b/i,
  asksToRecall:
    /\b(do you (still |even )?remember|(did|have|had) i (ever |already |not )?(tell|told|mention\w*|say|said)|what were we (just )?(talking|saying)|what (did|have|had) (i|we) (just )?(tell|told|say|said|talk|agree|decide|plan)|what do you know about me|have you forgotten|what('s| is| was| are) my)\b/i,
  asksName: /\b(what('s| is| was) my name|who am i|(know|remember|forgotten) my name)\b/i,
  tellsName:
    /^(?:(?:[Yy]ou can|[Jj]ust|[Pp]lease|[Oo]k,?|[Bb]ut|[Hh]i|[Hh]ello|[Hh]ey),? )*(?:(?:[Cc]all me|[Mm]y name(?:'s| is)) (?!later|back|when|if|now|tomorrow|crazy|tonight|maybe|not|an?\b|the\b)(\p{L}[\p{L}'-]{0,20})|I(?:'m| am) (?!\w+(?:ese|ish|[a-z]{3}ian)\b|German|Korean|American|Mexican|African|European|French|Dutch|Greek|Thai|Swiss|Muslim|Catholic|Hindu)(\p{Lu}\p{Ll}{1,15}))(?: btw| by the way)?[.! ]*$/u,
  asksWhetherRoleLikes: /\bdo you (really |also |even )?(like|love|enjoy)\b/i,
  isOpenQuestion: /\b(tell me|what|who|whom|whose|where|when|why|how|which)\b/i,
  themes: {
    self: /about (you|yourself)\b|your story|a secret|who are you|introduce yourself/i,
    work: /\b(work|job|for a living|profession|what do you (all )?do\b(?! (when|if|about|all day|for fun|(on|in|at) (the |your )?(weekends?|evenings?|free|nights?))))/i,
    home: /where.*\b(live|home|from where)\b|your (home|flat|place|room)/i,
    origin: /gr[eo]w up|come from|child(hood)?|(you|are) from\b/i,
    pets: /\b(pets?|cats?|dogs?|animals?|parrot|rabbit|hamster)\b/i,
    family:
      /family|sister|brother|siblings|parents|\b(mother|mum|mom|father|dad|kids|children|son|daughter)s?\b/i,
    food: /\b(cook\w*|food|eat|drink|favou?rite (dish|meal))\b/i,
    music: /music|songs?\b|instrument|\bsing\b/i,
    hobbies: /hobby|hobbies|free (time|day)|for fun|weekends?/i,
  },
  worthRemembering:
    /\b(my (\w+ )?(name|birthday|favou?rite|job|cat|dog|wife|husband|boyfriend|girlfriend|mother|mum|mom|father|dad|sister|brother|son|daughter|family|grand\w+|uncle|aunt|friend) |(i|we) (\w+ )?(like|love|hate|live|study|play|moved|ha(ve|d) an?|used to|grew up|am (from|an? )))|\b(i'm|i am) (from|an?|allergic|afraid of|learning)\b/i,
  tellsJob: /\bi(('m| am) an? (?!bit|little|lot|big|fan)| work (as|at|in|for) )/i,
  namesPreviousSubject:
    /^(and )?((his|her|its|their) names? (is|was|are|were)|(i|we) (named|call(ed)?) (him|her|it|them)\b|(he|she|it|they)('s| is| was| are|'re) (called|named))\b/i,
  stopWords:
    /^(an?|he|it|its|we|my|me|i|in|on|at|to|of|so|now|last|next|this|these|those|every|after|before|because|maybe|since|long|day|time|two|three|second|every(one|body|thing)?|the|and|you|your|are|was|were|what|when|where|who|why|how|has|have|had|did|does|that|this|with|for|from|about|can|could|would|will|should|tell|told|say|said|saying|talk|talked|talking|know|think|like|there|they|them|she|her|him|his|our|not|but|all|any|one|out|get|got|just|very|good|great|best|really|some|into|than|then|name|called|remember|forget|yesterday|today|ever|much|many|more|been|being|too|yes|old|new|people|else|first|last)$/i,
  fillers:
    /^((yeah|yes|yep|no(?=[,.!…])|well|so|hm+|ok(ay)?|oh|um+|uh+|ah+|omg|wow|and|but|because|haha\w*|lol|babe|dude|bro|actually|honestly|anyway)[\s,.!…]+)+/i,
};
