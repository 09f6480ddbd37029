/*
 * Supplies the ready-made text of conversations, with `talksIn` as the way to the longer talks and
 * `ANSWERS` for single replies. A chat with an entry of its own under its id gets that entry,
 * whatever language is asked for; otherwise the kind of chat picks between the table for two
 * people and the one for groups, and the language picks the list inside it. Talks carry no names
 * or times, so whoever uses them has to assign both. The returned lists are the shared tables
 * themselves, not copies, and are typed readonly so that callers do not change them.
 */
import type { Chat } from '../world';

/**
 * The tables typed `Record<Language, …>` need a key for each member, so adding a language here
 * stops the build until `DIALOGUES`, `DIRECT` and `ANSWERS` have entries for it. `OWN` is keyed by
 * chat id instead and gives no such warning: a chat listed there keeps its one set of talks in
 * whatever language they were written.
 */
export type Language = 'ar' | 'en' | 'fr' | 'es';

/** One line for each message; the speakers take turns. */
type Talk = readonly string[];

/**
 * Used for chats that are not of kind 'dm' and have no entry in `OWN`. The lists differ in length,
 * 15 talks in English but 8 in each other language, and a talk has from 3 to 6 lines, so an index
 * must be taken from the list actually chosen and not from a fixed count. The order of lines
 * within a talk matters, because later lines answer earlier ones; a change of speaker is implied
 * by position alone. Splitting one speaker's message into two lines would therefore hand the
 * second half to somebody else.
 */
const DIALOGUES: Record<Language, readonly Talk[]> = {
  ar: [
    [
      'صباح الخير جميعًا ☀️',
      'صباح النور والسرور',
      'كيف كان افتتاح السوق اليوم؟',
      'هادئ حتى الآن، الكل ينتظر بيانات التضخم الساعة 3:30',
      'أنا سأبقى خارج السوق حتى تصدر الأرقام',
      'قرار حكيم 👌',
    ],
    [
      'هل جرّب أحدكم العمل من المكتبة العامة الجديدة؟',
      'نعم، المكان رائع والإنترنت سريع',
      'والقهوة؟',
      'القهوة… لنقل إن الإنترنت سريع 😅',
      '😂😂',
    ],
    [
      'من حضر الورشة أمس؟',
      'أنا، وكانت مفيدة جدًا خصوصًا الجزء الأخير عن الصبر',
      'هل يوجد تسجيل لها؟',
      'سيُرفع التسجيل مساء اليوم في قسم الدروس',
      'ممتاز، شكرًا لكم',
    ],
    [
      'عندي سؤال للمبتدئين: ما أول كتاب تنصحون به؟',
      '«مستثمر صبور» بداية ممتازة ولغته سهلة',
      'وأنصحك أن تكتب كل صفقة في دفتر، حتى الصغيرة',
      'صحيح، الدفتر علّمني أكثر من أي كتاب',
      'سأبدأ من اليوم 📒',
    ],
    [
      'تذكير: اللقاء الأسبوعي يوم الخميس الساعة 8:00 مساءً بتوقيت الرياض',
      'هل سيكون صوتيًا فقط؟',
      'نعم، غرفة صوتية، ومن أراد السؤال يرفع يده',
      'سأكون على الطريق لكن سأستمع إن شاء الله',
    ],
    [
      'الجو اليوم لا يُصدّق، مطر منذ الفجر 🌧️',
      'عندنا 41 درجة، خذوا الشمس وأعطونا المطر',
      'صفقة عادلة!',
    ],
    [
      'هل لاحظتم أن التقرير الجديد فيه خطأ في الصفحة 12؟',
      'أي خطأ؟',
      'مجموع الأعمدة لا يساوي 100%',
      'معك حق، سأبلّغ الفريق الآن',
      'وصلهم التنبيه، والنسخة المصححة خلال ساعة',
    ],
    [
      'مبروك لكل من اجتاز الاختبار النهائي 🎉',
      'الله يبارك فيك، لم أتوقع أن أنجح من المرة الأولى',
      'تعبت واستحقيت',
      'متى يبدأ المستوى الثاني؟',
      'الأحد بعد القادم، والتسجيل مفتوح الآن',
    ],
  ],
  en: [
    [
      'Morning all! Anyone up for the harbour walk on Saturday?',
      'Count me in. What time?',
      '7:30 at the old crane, the light is best before nine',
      'That is a cruel hour for a weekend 😄',
      'There will be cinnamon buns.',
      'Fine. 7:30.',
    ],
    [
      'Has anybody compared the 35 mm with the 50 for street work?',
      'I carried both for a year. The 35 stayed on the camera, the 50 stayed in the bag.',
      'Same here, but I crop a lot',
      'Thanks, that settles it',
    ],
    [
      'My tripod finally gave up. Recommendations under 150?',
      'Look for a used one, they last forever',
      'Seconded. Mine is older than my marriage',
      'And sturdier? 😂',
      'No comment.',
    ],
    [
      'The library has a small exhibition about the city in the 1960s, free until the 28th',
      'Went yesterday. The contact sheets alone are worth it.',
      'Going on Thursday after work if anybody wants to join',
      'I would love to',
    ],
    [
      'Quick question: how do you keep track of your negatives?',
      'Binder, one page a roll, date and place on the edge',
      'A shoebox and hope',
      'I feel seen',
    ],
    [
      'Reminder that the monthly theme is “doorways”',
      'Does a garage count?',
      'If you can walk through it, it counts',
      'Then I have eleven candidates already',
    ],
    [
      'Did the update fix the export for anyone?',
      'Yes, works again since this morning',
      'Still broken here, but I have not restarted yet',
      'Restart first, then panic',
      'Restarted. No panic needed.',
    ],
    [
      'Hello from a new member! Where do I start?',
      'Welcome! The pinned message has the basics',
      'And ask anything, we were all beginners once',
      'Thank you, that is kind',
    ],
    [
      'Does anybody have a spare chair for Thursday?',
      'I can bring two',
      'They fold, but they do not bite 😄',
    ],
    [
      'The heating in the hall is fixed, no more coats indoors',
      'Finally!',
      'I had just got used to the scarf',
    ],
    ['Who has the key this week?', 'Me. I will be there at six', 'Then I come at five past six'],
    [
      'I wrote down last week’s tips, two pages in all',
      'You are a hero',
      'Could you pin them?',
      'I asked the admins, they will do it tonight',
    ],
    [
      'Is parking free on Sundays?',
      'Behind the station, yes',
      'And there is a bus every ten minutes',
      'The bus it is',
    ],
    [
      'We are looking for somebody who takes the minutes',
      'I can do May',
      'Then I take June',
      'That was quick. Thank you both!',
    ],
    [
      'My first try went wrong in every way it could',
      'Pictures, please 😄',
      'The second one always works',
      'It did not. The third one did!',
    ],
  ],
  fr: [
    [
      'Bonjour à tous, qui vient dimanche au lac ?',
      'Moi ! Je prends la voiture, j’ai trois places',
      'Je veux bien une place, merci',
      'Rendez-vous à 8 h 15 devant la gare',
      'N’oubliez pas les chaussures, le sentier est encore humide',
    ],
    [
      'Le refuge rouvre le 12, je viens d’appeler',
      'Enfin ! Leur tarte aux myrtilles m’a manqué',
      'On réserve pour combien de personnes ?',
      'Six pour l’instant',
    ],
    [
      'Quelqu’un a testé le nouveau sentier des crêtes ?',
      'Oui, samedi : trois heures, et la vue en vaut quatre',
      'Ça passe avec des enfants ?',
      'À partir de huit ans, sans problème',
    ],
    [
      'Météo de dimanche : soleil le matin, orages vers 16 h',
      'Alors on part tôt et on redescend tôt',
      'J’apporte le café',
      'Dans ce cas, je me lève',
    ],
    [
      'J’ai trouvé un gant gris au col, il est à quelqu’un ?',
      'À moi ! Je le cherche depuis octobre',
      'Il a dormi dans mon sac, il va bien',
    ],
    [
      'Quelles chaussures pour débuter ? Je ne veux pas me ruiner',
      'Prends-les une demi-pointure au-dessus et marche une semaine en ville avec',
      'Et de bonnes chaussettes, c’est la moitié du confort',
      'Merci, je note tout',
    ],
    [
      'Qui a la carte au 1:25 000 du secteur nord ?',
      'Moi, je te la prête dimanche',
      'Parfait, je la rends avec un pot de miel',
    ],
    [
      'Le train de 7 h 42 est supprimé ce week-end',
      'Il reste celui de 8 h 10',
      'Ça nous laisse le temps d’un croissant 🥐',
    ],
  ],
  es: [
    [
      '¿Alguien tiene una buena receta de gazpacho?',
      'Mi abuela lo hacía sin pepino y con un poco de comino',
      '¡Con comino! Eso lo pruebo hoy mismo',
      'Avísanos qué tal, por favor',
      'Ha quedado buenísimo 🍅',
    ],
    [
      'El mercado del sábado empieza a las nueve',
      '¿Quedamos en la puerta de siempre?',
      'Perfecto, yo llevo las bolsas',
      'Y yo el hambre 😋',
    ],
    [
      '¿Cuánto tiempo dejáis reposar la masa de la pizza?',
      'Yo, toda la noche en la nevera',
      'Se nota muchísimo, queda más ligera',
      'Pues hoy cenamos tarde 😅',
    ],
    [
      'Me han regalado tres kilos de limones. ¿Ideas?',
      'Mermelada, y me guardas un bote',
      'O congela el zumo en cubitos',
      'Tres kilos dan para las dos cosas',
    ],
    [
      '¿Las lentejas se ponen en remojo?',
      'Las pequeñas no hace falta',
      'Mi madre diría que sí a todo',
      'Y tendría razón',
    ],
    [
      'He quemado el arroz. Otra vez.',
      'Fuego bajo y no lo toques',
      'Lo de no tocarlo es lo difícil',
      'La próxima vez te llamo y te distraigo',
    ],
    [
      '¿Quién trae el postre el domingo?',
      'Yo llevo tarta de queso',
      'Entonces yo llevo hambre para dos',
    ],
    [
      '¿Dónde compráis el pimentón?',
      'En el puesto del fondo, el de la señora del delantal verde',
      'Pregúntale por el ahumado',
      'Apuntado, gracias',
    ],
  ],
};

/** Between two people. */
const DIRECT: Record<Language, readonly Talk[]> = {
  en: [
    [
      'Are you coming on Saturday?',
      'Yes! Shall I pick you up?',
      'Please. Seven is fine',
      'Seven it is. Bring the thermos',
    ],
    [
      'Did you see my prints?',
      'The one with the ferry is wonderful',
      'I nearly threw it away',
      'Do not ever do that',
    ],
    ['I have your umbrella', 'And I have your scarf', 'A fair swap until Tuesday'],
    [
      'Which train did you take?',
      'The slow one. It stops at the sea',
      'Then I know what I do tomorrow',
    ],
    ['Happy birthday! 🎂', 'Thank you! You are the first', 'I set an alarm for it 😄'],
    [
      'Could you look at my text before I send it?',
      'Sure, send it over',
      'Done. Be honest',
      'It is good. Take out the second paragraph',
    ],
    ['Lunch?', 'In ten minutes, at the corner', 'I will take the table in the sun'],
    [
      'How was the interview?',
      'Better than I feared',
      'Tell me everything tonight',
      'With cake, please',
    ],
  ],
  ar: [
    ['هل راجعت التقرير؟', 'نعم، ملاحظتان صغيرتان فقط', 'أين هما؟ سأعدّل الآن', 'وصلتك على البريد'],
    ['متى نبدأ البث اليوم؟', 'الساعة 8:00 كالعادة', 'سأفتح الغرفة قبلها بعشر دقائق'],
    ['وصلتني القهوة التي أرسلتها، شكرًا لك ☕', 'بالعافية! كيف وجدتها؟', 'أخطر من الذهب 😄'],
    ['العضو الجديد يسأل عن الاشتراك السنوي', 'سأرد عليه الآن', 'ممتاز، أغلقت الموضوع عندي'],
    ['هل أنت في المكتب؟', 'في الطريق، ربع ساعة', 'والنسخ المطبوعة؟', 'معي'],
    ['ما رأيك في عنوان الدرس القادم؟', 'أقصر قليلًا وسيكون رائعًا', '«الصبر قبل الربح»', 'هذا هو!'],
    ['عيد ميلاد سعيد 🎉', 'شكرًا! كنت أول من تذكّر', 'التقويم هو من تذكّر 🙈'],
    ['سأتأخر عن الاجتماع خمس دقائق', 'لا بأس، سأبدأ بالأسئلة', 'شكرًا، أنقذتني'],
  ],
  fr: [
    ['Tu as retrouvé tes gants ?', 'Oui, dans la voiture de Mathieu', 'Évidemment 😄'],
    ['On se voit dimanche ?', 'Avec plaisir, j’apporte le dessert', 'Et moi l’appétit'],
    [
      'Tu connais un bon café près de la gare ?',
      'Oui, celui à la porte bleue',
      'Parfait, on s’y retrouve à 16 h',
    ],
  ],
  es: [['¿Te guardo un sitio el sábado?', 'Sí, por favor, llego a las nueve', 'Hecho']],
};

/** Talks of single chats, by the chat's id. */
const OWN: Partial<Record<string, readonly Talk[]>> = {
  c_books: [
    [
      'Page 80, and I already suspect the gardener',
      'Everybody suspects the gardener',
      'No spoilers before Sunday, please!',
      'Fine. I suspect him quietly.',
    ],
    [
      'Is the audiobook any good?',
      'The narrator does all the voices. All of them.',
      'I finished it on two train rides',
      'Sold.',
    ],
    [
      'Where do you find the time to read?',
      'On the bus, and in the bath',
      'Ten pages before bed, every day',
      'I fall asleep on page two',
    ],
    [
      'My library has three copies left, if anybody still needs one',
      'Please keep one for me!',
      'Done, it is under your name',
    ],
    [
      'Paper or e-reader?',
      'Paper at home, the other one for travelling',
      'Paper. I like to see how much is left.',
      'That is exactly why I prefer the e-reader 😅',
    ],
    [
      'Could we read something short next month?',
      'A novella? I have two in mind',
      'Put them into the poll',
      'With pictures, please',
    ],
    [
      'The film is out on Friday. Who wants to complain about it together?',
      'I do, and I bring the popcorn',
      'The book was better',
      'You have not seen it yet',
      'I am sure all the same',
    ],
    [
      'Who hosts on Sunday?',
      'I do. Tea from four o’clock',
      'I will bring a lemon cake',
      'Then I had better finish the book',
    ],
  ],
  c_chess_daily: [
    ['Puzzle 212: white to move, mate in two.'],
    ['The answer to 212: the quiet rook move. 61 % of you found it.'],
    ['Puzzle 213: can black still hold the draw?'],
    ['The answer to 213: yes, with the king in the corner.'],
    ['Puzzle 214: one pawn, three temptations.'],
    ['Tomorrow: an endgame that cost a master an hour.'],
  ],
  c_evening_0: [
    ['Enrolment for the spring term is open.'],
    ['The kiln is back. Please collect your bowls.'],
    ['No classes on Monday: the caretaker is getting married.'],
    ['New on Wednesdays at seven: Sums Without Tears.'],
    ['The choir is looking for a tenor. Any tenor.'],
  ],
  c_morning_news: [
    ['افتتاح خط المترو الجديد يوم الأحد'],
    ['الأرصاد: أمطار خفيفة على الساحل مساء اليوم'],
    ['معرض الكتاب يستمر حتى نهاية الأسبوع'],
    ['المنتخب يتأهل إلى المباراة النهائية'],
    ['متحف المدينة يفتح أبوابه مجانًا يوم الجمعة'],
    ['انخفاض أسعار القمح للأسبوع الثالث'],
  ],
  g_family: [
    [
      'من سيأتي إلى الغداء يوم الجمعة؟',
      'نحن أربعة إن شاء الله',
      'وأنا سأحضر الحلوى',
      'لا تنسوا الخبز هذه المرة 😄',
    ],
    [
      'وصلت الجدة بالسلامة',
      'الحمد لله على سلامتها ❤️',
      'قبّلوا يدها عني',
      'تقول إنها مشتاقة إليكم جميعًا',
    ],
    ['من أخذ شاحن الصالة؟', 'ليس أنا', 'ولا أنا', 'وجدته تحت الوسادة… كان معي 🙈'],
    [
      'سارة حصلت على المركز الأول في صفها 🎉',
      'ما شاء الله، مبروك!',
      'الهدية عليّ',
      'تقول إنها تريد دراجة',
    ],
    [
      'هل يعرف أحدكم كهربائيًا جيدًا؟',
      'أبو سعيد، سأرسل رقمه',
      'اتصلت به وسيأتي غدًا صباحًا',
      'شكرًا لكم',
    ],
    ['الطقس جميل اليوم، هل نخرج إلى الحديقة؟', 'بعد العصر أفضل', 'سأجهّز الشاي والكعك ☕'],
    ['تذكير بموعد الوالد عند الطبيب غدًا الساعة 10:00', 'سأرافقه أنا', 'وأنا أعود به إلى البيت'],
    [
      'من عنده وصفة الكبسة التي طبختها خالتي؟',
      'السر في الليمون الأسود',
      'اكتبوها هنا حتى لا تضيع',
      'حاضر، الليلة',
    ],
  ],
};

/** What the members of a chat talk about among themselves. */
export const talksIn = ({ id, kind }: Chat, language: Language): readonly Talk[] =>
  OWN[id] ?? (kind === 'dm' ? DIRECT : DIALOGUES)[language];

/** What members answer when somebody writes to them, whatever it was. */
export const ANSWERS: Record<Language, readonly string[]> = {
  ar: ['جميل 👌', 'شكرًا على المشاركة 🙏', 'أهلًا بك 👋', 'ممتاز!', 'سأراجع الموضوع وأرد عليك'],
  en: ['Sounds good!', 'Good to hear from you 👋', 'Thanks for sharing', 'Lovely 😄', 'Got it 👍'],
  fr: ['Super !', 'Merci pour l’info', 'Ça marche 👍', 'Ça fait plaisir de te lire 👋'],
  es: ['¡Genial!', 'Gracias por avisar', 'Recibido 👍', '¡Qué bien leerte! 👋'],
};
