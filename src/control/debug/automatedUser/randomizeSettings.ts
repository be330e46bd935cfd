/** Sets the view up as another user may have it, at random. */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { cssToTwips } from '../../../geometry/units';
import { click } from './input';

/** Until the sidebar stands that each document opens with. */
const SIDEBAR_WAIT = 1000;

const log = (...what: unknown[]) => app.console.log(`Randomize Settings: ${what[0]}`, ...what.slice(1));
const isChosen = () => Math.random() < 0.5;
/**
 * `Math.random()` stays below 1, so the index never reaches the length. The list must not be
 * empty, or the result is undefined.
 */
const oneOf = <Choice>(choices: readonly Choice[]) => choices[Math.floor(Math.random() * choices.length)];

export function randomizeSettings(): void {
	const { map } = app;
	const layer = map._docLayer;
	// Read before the toggle, so that the log can name the mode that is left or kept.
	const isDark = window.prefs.getBoolean('darkTheme');
	if (isChosen()) {
		log(`Toggle dark mode to ${isDark ? 'Light' : 'Dark'}`);
		map.uiManager.toggleDarkMode();
	} else log(`Leave dark mode as ${isDark ? 'Dark' : 'Light'}`);

	// The product is rounded down to 0 to 8, which gives zoom levels from 6 to 14.
	const zoom = 6 + Math.floor(Math.random() * 9);
	log(`Set zoom to ${zoom}`);
	app.activeDocument.activeLayout.applyZoom(zoom);

	// This only serves the log: the command carries no value and toggles whatever is set. Any
	// state but 'true' counts as off.
	const checksSpelling = map.stateChangeHandler.getItemValue('.vyx:SpellOnline') === 'true';
	if (isChosen()) {
		log(`Toggle spell check to ${checksSpelling ? 'off' : 'on'}`);
		map.sendVyxCommand('.vyx:SpellOnline');
	} else log(`Leave spell check as ${checksSpelling ? 'on' : 'off'}`);

	if (layer.isPennar()) {
		if (isChosen()) {
			log('Toggle formatting marks');
			map.sendVyxCommand('.vyx:ControlCodes');
		} else log('Leave formatting marks');
	}
	if (layer.isTavlo()) goSomewhere();

	if (map._docLoadedOnce) randomizeSidebar();
	else app.timerRegistry.setTimeout('randomizesidebar', randomizeSidebar, SIDEBAR_WAIT);
	app.sectionContainer.requestReDraw();
}

/** To one of the far corners of the sheet, or to its middle. */
function goSomewhere(): void {
	const { x: width, y: height } = app.map.getDocSize();
	const [x, y] = oneOf([
		[width, 0],
		[0, height],
		[width, height],
		[width / 2, height / 2],
	]);
	// The click goes half a frame beyond the point that is scrolled to. With x = 1000 and a frame
	// 800 wide it lands at 1400. All this is reckoned in CSS pixels, and becomes twips only for
	// the scroll and the click.
	const { cX, cY } = app.activeDocument.activeLayout.frameSize;
	const place = [x + cX / 2, y + cY / 2].map(cssToTwips);
	log('Move to ', [x, y], ' click at ', [x + cX / 2, y + cY / 2], place);
	app.map._docLayer.scrollToPos(new SimplePoint(cssToTwips(x), cssToTwips(y)));
	click(place[0], place[1]);
}

function randomizeSidebar(): void {
	const { map } = app;
	const decks = ['.vyx:SidebarDeck.PropertyDeck', '.vyx:Navigator'];
	const slideDecks = ['.vyx:CustomAnimation', '.vyx:ModifyPage'];
	// 'none' is as likely as any one deck: one chance in three, or one in five where the slide
	// decks join in.
	const target = oneOf(['none', ...decks, ...(map._docLayer.isSlidra() ? slideDecks : [])]);
	log(`Target sidebar: ${target}`);
	const { sidebar } = map;
	// The open deck is expressed as its command, so that it can be compared with `target`. It is
	// undefined when there is no sidebar or it is hidden.
	const shown = sidebar?.isVisible() ? sidebar.commandForDeck(sidebar.deckState.activeDeckId) : undefined;
	if (target === 'none') {
		log(shown ? 'Remove sidebar' : 'Leave sidebar off');
		// Once more closes it.
		if (shown) map.sendVyxCommand(shown);
	} else if (target === shown) log(`Leave sidebar as ${target}`);
	else {
		// The same command opens a closed sidebar and switches an open one.
		log(`${shown ? 'Switch sidebar to' : 'Open sidebar'} ${target}`);
		map.sendVyxCommand(target);
	}
}
