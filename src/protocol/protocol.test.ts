/*
 * Holds the message forms to the exact text that travels between page and server. The first table
 * reads a line and writes it again, so a row is both sample and expected result. The awkward texts
 * go the other way, from a value to a line and back. After them come lines that must be refused
 * with a MessageError, and a few readings with defaults or sums worked out by hand. The tests
 * share no state that changes, so they can run in any order.
 */
import { expect, test } from 'vitest';
import { writeSocketAddress } from './address';
import { commandValues, stateChanged, vyxCommandResult } from './commands';
import { invalidateCursor, textSelection } from './cursors';
import { paintWindow, windowClose, windowMouse, windowPaint } from './dialogs/paintedWindows';
import { contentControlEvent } from './fields';
import { MessageError, type MessageForm } from './forms';
import { key, mouse, removeTextContext, textInput, vyx } from './input';
import { VYXKey } from './keys';
import { context } from './notices';
import { horizontalRuler, tabStopList, verticalRuler } from './rulers';
import { canonicalIdChange, error, load, status, statusUpdate, viewInfo } from './session';
import { slideShowFollow } from './slides/following';
import { clientZoom, delta, invalidateTiles, tile, tileCombine, tileProcessed, WHOLE_PART } from './tiles';

/** Lines as both ends have agreed on them. Reading and writing one again must not change it. */
test.each<[string, MessageForm<never> | MessageForm<unknown>]>([
	['load url=http%3A%2F%2Fhost%2Fa%20b%3Fc%3D1 lang=en-US', load],
	[
		'status: {"type":"text","width":12240,"height":158400,"viewid":1,"partscount":1,"selectedpart":"0"}',
		status,
	],
	['canonicalidchange: viewid=1 canonicalid=1 state=0', canonicalIdChange],
	['viewinfo: [{"id":1,"userid":"u1","username":"UserA","color":1141470,"readonly":"0"}]', viewInfo],
	['error: cmd=load kind=unauthorized', error],
	[
		'clientzoom tilepixelwidth=256 tilepixelheight=256 tiletwipwidth=3840 tiletwipheight=3840 dpiscale=1 zoompercent=100',
		clientZoom,
	],
	[
		'tilecombine nviewid=0 part=0 width=256 height=256 tileposx=0,3840 tileposy=0,0 oldwid=0,17 tilewidth=3840 tileheight=3840',
		tileCombine,
	],
	[
		'delta: nviewid=0 part=0 width=256 height=256 tileposx=0 tileposy=0 tilewidth=3840 tileheight=3840 wid=18',
		delta,
	],
	['tileprocessed wids=17,1765432101234567', tileProcessed],
	['invalidatetiles: part=0 mode=0 x=0 y=1200 width=1200 height=600 wid=42', invalidateTiles],
	['textinput id=0 text=a sequence=1', textInput],
	['removetextcontext id=0 before=1 after=0 sequence=2', removeTextContext],
	['key type=input char=13 key=1280 sequence=3\n', key],
	['mouse type=buttondown x=1500 y=3000 count=1 buttons=1 modifier=0 sequence=4', mouse],
	['vyx .vyx:Undo', vyx],
	['vyx .vyx:Zoom {"value":"a b"}', vyx],
	['vyxcommandresult: {"commandName":".vyx:Bold","success":true}', vyxCommandResult],
	['statechanged: .vyx:Style=Heading 1=x', stateChanged],
	['invalidatecursor: {"viewId":1,"rectangle":"1500, 3000, 0, 300","inputSequence":4}', invalidateCursor],
	['textselection: -10, 0, 5, 5; 0, 5, 5, 5 inputSequence=7', textSelection],
	['textselection: EMPTY', textSelection],
	['windowpaint: id=7 width=9 height=9 rectangle=0,0,9,9 hash=h1 nopng', windowPaint],
	['paintwindow 7 rectangle=0,0,600,400 dpiscale=2', paintWindow],
	['windowcommand 7 close', windowClose],
	['windowmouse id=7 type=buttondown x=12 y=30 count=1 buttons=1 modifier=0', windowMouse],
	['context: com.example.TextDocument Table Text', context],
	['slideshowfollow displayslide {"currentSlide":2}', slideShowFollow],
	['slideshowfollow endpresentation', slideShowFollow],
	['contentcontrolevent type=date selected=2024-02-29', contentControlEvent],
	['contentcontrolevent type=picture name=a%20b', contentControlEvent],
])('%s', (line, form) => {
	// The comparison is by exact string, so the order of fields, the spacing and even the newline
	// that ends the "key" line count. Rows mix forms of different value types, whose `write` has
	// no argument type in common, hence the cast to `never`.
	expect(form.write(form.read(line) as never)).toBe(line);
});

/**
 * Each text strains a different spot: separators between tokens, escapes that are none, something
 * that looks like further fields, JSON quoting, signs beyond ASCII, control characters, a name
 * that objects treat specially, and nothing at all.
 */
const hostileTexts = [
	'two words\nand a line',
	'50% %20 %zz',
	'text=b sequence=99',
	'"\\{}</script>',
	'日本語 \u2028😀',
	'\u0000\t\r',
	'__proto__',
	'',
];

test.each(hostileTexts)('the text %j arrives as it was', (text) => {
	expect(textInput.read(textInput.write({ id: '0', text, sequence: 3 }))).toEqual({
		id: '0',
		text,
		sequence: 3,
	});
	// Without a sequence the line has three pieces: the name, the id and the text. `\s` matches
	// the tab, the newline and U+2028 too, so a fourth piece would mean that white space went out
	// unescaped.
	expect(textInput.write({ id: '0', text }).split(/\s/)).toHaveLength(3);
	expect(load.read(load.write({ url: text, options: { lang: text } }))).toEqual({
		url: text,
		options: { lang: text },
	});
	expect(commandValues.read(commandValues.write({ commandName: text, commandValues: { text } }))).toEqual({
		commandName: text,
		commandValues: { text },
	});
	// A state may itself contain "=", as "text=b sequence=99" does, so the command's name has to
	// end at the first one.
	expect(stateChanged.read(stateChanged.write({ commandName: '.vyx:A', state: text })).state).toBe(text);
	// The address is taken apart by the platform's URL class and not by the project's own reader,
	// so an encoding that only this code understands would fail here.
	const address = new URL(
		writeSocketAddress({ server: 'ws://host', document: text, parameters: { a: text } }),
	);
	expect([address.searchParams.get('WOPISrc'), address.searchParams.get('a')]).toEqual([text, text]);
});

test('who has no number or no name is left out of the people in the document', () => {
	const ada = { id: 1, username: 'Ada' };
	// For the null entry `view?.id` is undefined, and its text "undefined" fails the test for
	// digits before `username` is looked at. Eve fails the same way; entry 2 passes it, but its
	// name is a number.
	const line = `viewinfo: ${JSON.stringify([null, { id: 2, username: 7 }, { username: 'Eve' }, ada])}`;
	expect(viewInfo.read(line)).toEqual([ada]);
});

test('a list of comments needs no name', () => {
	expect(commandValues.read('commandvalues: {"comments":[]}')).toEqual({
		commandName: '',
		commandValues: { comments: [] },
	});
});

// JavaScript's own encodeURIComponent throws on a lone surrogate, and decodeURIComponent on a "%"
// without two hex digits. Neither may cost the user the typed text.
test('half a character is replaced, and a broken escape stays as it is', () => {
	expect(textInput.read(textInput.write({ id: '0', text: 'a\ud800' })).text).toBe('a\ufffd');
	expect(textInput.read('textinput id=0 text=100%').text).toBe('100%');
});

test.each([
	['textinput id=0', textInput],
	['mouse type=move x= y=1 count=1 buttons=0 modifier=0', mouse],
	['mouse type=move x=Infinity y=1 count=1 buttons=0 modifier=0', mouse],
	[
		'tilecombine nviewid=0 part=0 width=256 height=256 tileposx=0,a tileposy=0,0 oldwid=0,0 tilewidth=1 tileheight=1',
		tileCombine,
	],
	['delta: nviewid=0', tile],
	['status: {"type":', status],
	['statusupdate: {"type":"text","width":"wide","height":15840,"viewid":1}', statusUpdate],
	['vyx ', vyx],
	['vyx .vyx:Zoom {', vyx],
	['invalidatetiles: part=0 x=1', invalidateTiles],
	['invalidatetiles: part=0 mode=0 x=0 y=99999999999999999 width=1 height=1', invalidateTiles],
	['invalidatetiles: 0, 0, 99999999999999999, 5', invalidateTiles],
	[
		'tile: nviewid=0 part=0 width=256 height=256 tileposx=0 tileposy=1e20 tilewidth=3840 tileheight=3840 wid=1',
		tile,
	],
	['status: {"type":"text","width":12240,"height":1e20,"viewid":1}', status],
	['status: {"type":"text","width":1,"height":1,"viewid":1,"partscount":1e12}', status],
	['status: {"type":"text","width":1,"height":1,"viewid":1,"pagerectangles":[[0,1e17,1,1]]}', status],
	['textselection: 1, 2, 3', textSelection],
	['textselection: 0, 99999999999999999, 3, 4', textSelection],
	['textselection: 1, 2, 3, 4::0,99999999999999999', textSelection],
	['hrulerupdate: {"pageWidth":21590,"left":"2540","right":2540}', horizontalRuler],
	['vrulerupdate: null', verticalRuler],
	['viewinfo: null', viewInfo],
	['tabstoplistupdate: {"tabStops":[1,null]}', tabStopList],
] as [string, MessageForm<unknown>][])('%s is refused', (line, form) => {
	// The class matters: a SyntaxError from JSON that is cut off, or a TypeError from
	// "vrulerupdate: null", would fail the test. Some rows fail late: in "1, 2, 3,
	// 4::0,99999999999999999" the rectangle is fine, and only its place after adding the point is
	// impossible.
	expect(() => form.read(line)).toThrow(MessageError);
});

test.each([
	['invalidatetiles: EMPTY', { part: undefined, mode: undefined, wid: undefined }],
	['invalidatetiles: EMPTY, 2, 1 wid=42', { part: '2', mode: 1, wid: 42 }],
])('%s means the whole part', (line, expected) => {
	// `toEqual` treats a key that is undefined like one that is absent, so the first row doesn't
	// settle which of them the reader returns.
	expect(invalidateTiles.read(line)).toEqual({
		x: 0,
		y: 0,
		width: WHOLE_PART,
		height: WHOLE_PART,
		...expected,
	});
});

test('a selection may be measured from a point', () => {
	// The point is split off before the list is, so it moves both rectangles: 1+100 and 2+200 give
	// 101, 202, and 5+100 and 6+200 give 105, 206. Widths and heights stay.
	expect(textSelection.read('textselection: 1, 2, 3, 4; 5, 6, 7, 8::100,200').rectangles).toEqual([
		[101, 202, 3, 4],
		[105, 206, 7, 8],
	]);
});

test('every key has the code that the engine knows', () => {
	// The count notices a key that was added or lost. `toMatchObject` looks only at the names
	// listed, so it alone would miss that.
	expect(Object.keys(VYXKey)).toHaveLength(139);
	expect(VYXKey).toMatchObject({
		NUM0: 256,
		Z: 537,
		F26: 793,
		PAGEDOWN: 1031,
		RETURN: 1280,
		QUOTERIGHT: 1318,
	});
	expect(VYXKey).toMatchObject({ DELETE_TO_BEGIN_OF_LINE: 1536, SELECT_TO_END_OF_PARAGRAPH: 1565 });
});
