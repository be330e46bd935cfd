/**
 * The popups in which people choose how cells show their values beside each other: by colours between two or three, by
 * bars, or by signs. The engine knows each choice by its number, and has a dialog for any other.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { CloseAllDropdowns } from '../../jsdialog/dropdown/openDropdowns';
import { part } from '../../jsdialog/layout/frames';
import { htmlPopups } from '../htmlPopups';
import './formatGalleries.css';

/**
 * One entry of a gallery: the name serves as tooltip and accessible label, and show draws the
 * preview into the button it is given. A choice doesn't hold its own number, which comes from its
 * place in the list.
 */
interface Choice {
	name: string;
	show(button: HTMLElement): void;
}

interface Gallery {
	/** Of the engine, with the argument that has the number of the choice. */
	command: string;
	argument: string;
	columns: number;
	choices: Choice[];
}

const [GREEN, YELLOW, RED, BLUE, GREY] = ['#4caf6d', '#f5c242', '#e05c4f', '#4a90d9', '#8a929c'];
/**
 * The keys are the colour values themselves, so that scale can look up a name by the colour it
 * paints. A colour without an entry here makes scale throw. The names are functions, so that
 * translation happens when a gallery is built and not when the module loads.
 */
const colorNames: Record<string, () => string> = {
	[GREEN]: () => _('Green'),
	[YELLOW]: () => _('Yellow'),
	[RED]: () => _('Red'),
	[BLUE]: () => _('Blue'),
	white: () => _('White'),
};

/** From the least value to the greatest. */
const scale = (...colors: string[]): Choice => ({
	name: colors.map((color) => colorNames[color]()).join(' - '),
	// The gradient runs upwards, so the first colour, that of the least value, is at the bottom of
	// the button.
	show: ({ style }) => {
		style.background = `linear-gradient(to top, ${colors.join(', ')})`;
	},
});

/**
 * The name is put in through a function because a plain replacement string would give "$"
 * sequences in a translated name a special meaning.
 */
const bar = (name: string, color: string, isFading: boolean): Choice => ({
	name: (isFading ? _('{0}, fading') : _('{0}, solid')).replace('{0}', () => name),
	show(button) {
		// A solid bar uses the same gradient with equal ends, so both kinds share the drawing
		// code.
		const end = isFading ? 'white' : color;
		for (const width of [40, 90, 65]) {
			const { style } = part('span', 'format-gallery-bar', button);
			style.width = `${width}%`;
			style.background = `linear-gradient(to right, ${color}, ${end})`;
		}
	},
});

/** Each sign with its colour, from the greatest value to the least. */
const signs = (name: string, text: string, ...colors: string[]): Choice => ({
	name,
	show(button) {
		// Spreading splits the text by code points, so a sign outside the basic plane would stay
		// whole, where an index into the string would cut it in two.
		[...text].forEach((sign, at) => {
			const shown = part('span', '', button);
			shown.textContent = sign;
			// The colours repeat when there are fewer than signs: with GREY alone, the places 0, 1
			// and 2 all give index 0.
			shown.style.color = colors[at % colors.length];
		});
	},
});

const barColors = (): [name: string, color: string][] => [
	[_('Blue'), BLUE],
	[_('Green'), GREEN],
	[_('Red'), RED],
	[_('Orange'), '#ee9336'],
	[_('Light Blue'), '#79c3ec'],
	[_('Purple'), '#a06cc4'],
];

/**
 * The keys are the ids under which the popups are registered below. The order of the choices
 * matters: a choice's place, counted from 0, is the number sent to the engine, so moving or
 * inserting one changes what the later ones apply.
 */
const galleries: Record<string, () => Gallery> = {
	scaleset: () => ({
		command: '.vyx:ColorScaleFormatDialog',
		argument: 'ColorScale',
		columns: 4,
		choices: [
			scale(RED, YELLOW, GREEN),
			scale(GREEN, YELLOW, RED),
			scale(RED, 'white', GREEN),
			scale(GREEN, 'white', RED),
			scale(RED, 'white', BLUE),
			scale(BLUE, 'white', RED),
			scale('white', RED),
			scale(RED, 'white'),
			scale('white', GREEN),
			scale(GREEN, 'white'),
			scale(YELLOW, GREEN),
			scale(GREEN, YELLOW),
		],
	}),
	// The fading bars take the numbers 0 to 5 and the solid ones 6 to 11, so solid green is 7. Six
	// columns put each kind in a row of its own.
	databarset: () => ({
		command: '.vyx:DataBarFormatDialog',
		argument: 'DataBar',
		columns: 6,
		choices: [true, false].flatMap((isFading) =>
			barColors().map(([name, color]) => bar(name, color, isFading)),
		),
	}),
	iconset: () => ({
		command: '.vyx:IconSetFormatDialog',
		argument: 'IconSet',
		columns: 2,
		choices: [
			signs(_('3 Arrows'), '▲▶▼', GREEN, YELLOW, RED),
			signs(_('3 Gray Arrows'), '▲▶▼', GREY),
			signs(_('3 Flags'), '⚑⚑⚑', GREEN, YELLOW, RED),
			signs(_('3 Traffic Lights'), '●●●', GREEN, YELLOW, RED),
			signs(_('3 Signs'), '●▲◆', GREEN, YELLOW, RED),
			signs(_('3 Symbols'), '✔!✘', GREEN, YELLOW, RED),
			signs(_('4 Arrows'), '▲◥◢▼', GREEN, YELLOW, YELLOW, RED),
			signs(_('4 Gray Arrows'), '▲◥◢▼', GREY),
			signs(_('4 Traffic Lights'), '●●●●', GREEN, YELLOW, RED, GREY),
			signs(_('4 Ratings'), '▇▅▃▁', BLUE),
			signs(_('5 Arrows'), '▲◥▶◢▼', GREEN, YELLOW, YELLOW, YELLOW, RED),
			signs(_('5 Quarters'), '●◕◑◔○', GREY),
		],
	}),
};

function popup({ command, argument, columns, choices }: Gallery, close: () => void): HTMLElement {
	const container = document.createElement('div');
	container.className = 'format-gallery';
	const grid = part('div', 'format-gallery-choices', container);
	grid.style.gridTemplateColumns = `repeat(${columns}, auto)`;
	// Makes a button that sends the given command. With 4 columns, the place 5 gets the index
	// "1:1", the second row and second column.
	const add = (parent: HTMLElement, at: number, sent: string) => {
		const button = part('button', '', parent);
		button.type = 'button';
		// For the arrow keys
		button.setAttribute('index', `${Math.floor(at / columns)}:${at % columns}`);
		// The popup and the menus around it are closed before the command goes out, and the focus
		// returns to the map last, so that typing reaches the document again.
		button.addEventListener('click', () => {
			close();
			// The gallery stands in a submenu.
			CloseAllDropdowns();
			app.map.sendVyxCommand(sent);
			app.map.focus();
		});
		return button;
	};
	choices.forEach(({ name, show }, at) => {
		// The sixth colour scale, at place 5, sends
		// ".vyx:ColorScaleFormatDialog?ColorScale:short=5".
		const button = add(grid, at, `${command}?${argument}:short=${at}`);
		button.ariaLabel = button.title = name;
		show(button);
	});
	// Rounds up to a full row, so that the last button starts a row of its own for the arrow keys:
	// 12 choices in 4 columns give "3:0", and 13 would give "4:0". Its command has no number,
	// which makes the engine open its dialog.
	const others = Math.ceil(choices.length / columns) * columns;
	add(container, others, command).textContent = _('More...');
	return container;
}

// Each popup is described anew when it is asked for, so only the functions are kept here.
for (const [id, describe] of Object.entries(galleries)) {
	htmlPopups.set(id, ({ closeCallback }) => popup(describe(), closeCallback!));
}
