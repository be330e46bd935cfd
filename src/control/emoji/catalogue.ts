/** The emoji to pick from, the likeliest of each category first, with the words by which people find them. */

import { _ } from '../../core/translate';

/**
 * Turns plain text tables into the categories that the picker shows. Each line of a table is one
 * emoji with its words, and read() splits them into records while the module loads, so opening a
 * picker parses nothing. Order carries meaning: the picker builds its groups and entries in it,
 * and Enter takes the first match. The emoji's own string is its key: recent ones are stored as
 * that string and looked up by equality, so one that is altered or removed here drops out of
 * people's recent ones.
 */
export interface Emoji {
	/** The emoji itself. */
	e: string;
	/** English words in small letters. */
	k: string;
}

export interface EmojiCategory {
	id: string;
	label: string;
	emojis: Emoji[];
}

/**
 * One emoji to a line, then its words, with single blanks between them. The words have to be in
 * small letters, because the search lowers only what was typed. Unless a recent one matches, "joy"
 * and Enter take 😂, which stands above 😀.
 */
const smileys = `
	😊 smile happy blush
	😂 laugh tears joy funny lol
	😍 love heart eyes adore
	😀 grin happy smile joy
	😉 wink flirt joke
	😎 cool sunglasses summer
	🥰 love hearts adore affection
	😅 sweat relief nervous laugh
	🤣 laugh rofl rolling floor lol
	🙂 smile fine slight
	🤔 think hmm consider question
	😢 cry sad tear upset
	😭 sob cry sad loud tears
	😘 kiss love blow
	🥳 party celebrate birthday
	🤗 hug thanks open hands
	😁 grin beam teeth happy
	😇 angel innocent halo good
	😋 yum delicious tasty hungry
	😌 relieved calm relaxed phew
	🙄 eyes roll annoyed whatever
	😬 grimace awkward teeth nervous
	😮 surprise wow open mouth
	😱 scream scared shock fear
	😳 flushed embarrassed shy
	😴 sleep tired night zzz
	😡 angry mad rage red
	😔 pensive sad sorry
	😞 disappointed sad upset
	🥺 please beg puppy eyes
	😜 joke tongue wink crazy silly
	🤩 star excited wow amazing
	🤓 nerd geek glasses study
	😐 neutral meh indifferent
	😕 confused unsure huh
	🤯 mind blown explode shocked
	🤒 sick ill fever thermometer
	🤫 quiet hush secret silence
	😏 smirk smug
	☺️ smile warm content pleased
`;

/**
 * Words that several emoji share are told apart by a further one: "thumbs" finds two of these,
 * "thumbs d" only 👎.
 */
const people = `
	👋 wave hi hello bye
	👍 thumbs up yes good agree like
	👏 clap applause congratulations bravo
	🙏 please thank you pray hope
	👌 ok perfect fine
	🙌 hooray celebrate hands raise
	💪 strong muscle power arm
	👎 thumbs down no bad dislike
	🤝 handshake deal agreement meeting
	✌️ peace victory two
	👉 point right finger
	👈 point left finger
	👆 point up finger
	👇 point down finger
	🤞 luck fingers crossed hope
	✋ stop hand high five
	☝️ one up finger attention
	👀 eyes look watch see
	✍️ write writing pen
	✊ fist power solidarity
	👊 fist bump punch
	🙋 raise hand question volunteer
	🤷 shrug unsure whatever
	🤦 facepalm oops mistake
	👤 person user profile
	👥 people team group users
	🧠 brain smart mind idea
	💃 dance party woman fun
	🤟 love you hand sign
	🤘 rock horns music hand
`;

/**
 * A word is found by its beginning only: "phone" finds 📱 and 📞 but not ☎️, which has just
 * "telephone". Add the shorter word as well where people may type it.
 */
const objects = `
	💼 briefcase work business job
	💻 laptop computer screen
	📱 phone mobile smartphone
	📧 email mail letter
	📅 calendar date day schedule
	📝 note memo write list
	📄 document page paper file
	💡 idea light bulb
	📌 pin place mark
	📎 paperclip attach attachment
	📊 chart bar graph statistics
	📈 chart up growth increase
	🔍 search find magnifying glass
	✏️ pencil edit write draw
	📁 folder files documents
	🔒 lock private security password
	🔑 key password access
	🔔 bell reminder notification
	📢 announcement loudspeaker news
	📞 call phone telephone receiver
	🎁 gift present birthday
	🏆 trophy win award prize
	🎯 target goal aim
	⏰ alarm clock time wake
	⏳ hourglass wait time
	📚 books library study
	📖 book read open
	🎓 graduation school university degree
	💰 money bag budget rich
	💳 card credit pay money
	✂️ scissors cut
	⚙️ gear settings options
	🛠️ tools fix repair build
	💾 save floppy disk
	🖨️ printer print paper
	📷 camera photo picture
	🚀 rocket launch start fast
	🗂️ dividers index organize
	📉 chart down decrease loss
	☎️ telephone dial old
`;

/**
 * Words may recur in other tables, and the earlier table wins: without a matching recent one,
 * "yes" and Enter take 👍 from the people, not ✅.
 */
const symbols = `
	✨ sparkles shine magic new
	❤️ heart love red
	✅ check done yes ok
	❌ cross no wrong cancel
	⭐ star favorite
	🔥 fire hot flame
	❗ exclamation important attention
	❓ question help
	⚠️ warning caution alert
	✔️ check tick yes
	💯 hundred perfect score full
	➡️ arrow right next
	⬅️ arrow left back previous
	⬆️ arrow up top
	⬇️ arrow down bottom
	ℹ️ information info
	💬 comment speech chat message
	💭 thought think dream
	🔗 link chain url
	🚫 forbidden prohibited no block
	🛑 stop sign
	⛔ no entry closed
	🌟 star glow excellent
	♻️ recycle reuse environment
	➕ plus add more
	🔴 red circle
	🟢 green circle
	🟡 yellow circle
	🔵 blue circle
	🎵 music note song
`;

/**
 * "hot drink" leaves ☕ and 🍵, as both words have to match; 🍺 and 🍷 lack the first, 🌶️ the second.
 */
const nature = `
	🌱 seedling plant grow
	☀️ sun sunny day
	🌈 rainbow colors
	🌸 blossom cherry flower spring
	🌹 rose flower love
	🌻 sunflower flower summer
	🌳 tree forest
	🍀 clover luck
	🍂 leaves autumn fall
	🌍 earth world globe planet
	🌙 moon night
	☁️ cloud weather
	⚡ lightning electricity fast energy
	❄️ snow snowflake winter cold
	🌊 wave sea water ocean
	🐶 dog puppy pet
	🐱 cat kitten pet
	🐝 bee honey busy
	🦋 butterfly insect change
	☕ coffee break hot drink
	🍵 tea cup hot drink
	🍕 pizza food
	🍔 burger food
	🍎 apple fruit healthy
	🍓 strawberry fruit berry
	🌶️ pepper chili spicy hot
	🍰 cake dessert sweet
	🍪 cookie biscuit snack
	🍺 beer drink bar
	🍷 wine drink glass
`;

/**
 * The tables must stand above this, since constants can't be read before their line has run;
 * read() may stand below, as function declarations are hoisted. Labels are translated once, at
 * this point.
 */
export const emojiCategories: EmojiCategory[] = [
	{ id: 'smileys', label: _('Smileys'), emojis: read(smileys) },
	{ id: 'people', label: _('People & gestures'), emojis: read(people) },
	{ id: 'objects', label: _('Objects'), emojis: read(objects) },
	{ id: 'symbols', label: _('Symbols'), emojis: read(symbols) },
	{ id: 'nature', label: _('Nature & food'), emojis: read(nature) },
];

function read(lines: string): Emoji[] {
	return lines
		.trim()
		.split('\n')
		.map((line) => {
			// Trimming takes off the tab that indents the line. "☕ coffee break hot drink" gives
			// "☕" and "coffee break hot drink". A blank line inside a table would become an entry
			// with an empty emoji.
			const [e, ...words] = line.trim().split(' ');
			return { e, k: words.join(' ') };
		});
}
