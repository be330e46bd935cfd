/** The styles that the tables of a document can have: a few looks, each in the colours of the palette, and copies. */

import type { TableStyle } from '../../../src/protocol/tableStyles';
import { shadesOf } from '../../text/looks/colours';

const WHITE = 'FFFFFF';
const colours = ['Grey', 'Blue', 'Orange', 'Teal', 'Red', 'Green', 'Purple'];

/** How the shades of a colour fill the parts of a table. The rest is white. */
type Look = (lightest: string, light: string, plain: string, dark: string, darkest: string) => object;

/** Each begins at the number from which the client draws its family like that. */
const looks: [family: string, first: number, look: Look][] = [
	['Light', 1, (FirstRowStripe) => ({ HeaderRow: WHITE, FirstRowStripe })],
	['Light', 15, (FirstRowStripe, HeaderRow) => ({ HeaderRow, FirstRowStripe })],
	['Medium', 1, (FirstRowStripe, _light, _plain, HeaderRow) => ({ HeaderRow, FirstRowStripe })],
	[
		'Medium',
		8,
		(WholeTable, FirstRowStripe, _plain, HeaderRow) => ({ HeaderRow, WholeTable, FirstRowStripe }),
	],
	[
		'Dark',
		1,
		(_lightest, _light, WholeTable, FirstRowStripe, HeaderRow) => ({ HeaderRow, WholeTable, FirstRowStripe }),
	],
];

const builtIn: readonly TableStyle[] = looks.flatMap(([family, first, look]) =>
	colours.map((colour, i) => {
		const [lightest, light, plain, dark, darkest] = shadesOf(colour);
		const fills = { WholeTable: WHITE, ...look(lightest, light, plain, dark, darkest) };
		return {
			Name: `TableStyle${family}${first + i}`,
			UIName: `${family} ${first + i}`,
			Elements: Object.entries(fills).map(([Type, FillColor]) => ({ Type, FillColor })),
		};
	}),
);

const USUAL = 'TableStyleMedium2';

/** A style as a file has it, with nothing else. */
export function tableStyleIn(value: unknown): TableStyle | undefined {
	const { Name, UIName, Elements } = (value ?? {}) as Partial<Record<keyof TableStyle, unknown>>;
	if (typeof Name !== 'string' || typeof UIName !== 'string' || !Array.isArray(Elements)) return undefined;
	const parts = Elements.filter(
		(part) => typeof part?.Type === 'string' && /^[\da-f]{6}$/i.test(String(part.FillColor)),
	);
	return {
		Name,
		UIName,
		Elements: parts.map(({ Type, FillColor }) => ({ Type, FillColor: String(FillColor) })),
	};
}

export class TableStyles {
	private list = builtIn;
	/** Of tables for which none was chosen. */
	usual = this.find(USUAL);
	/** As clients are told of them. */
	state = this.write();

	find(name: unknown): TableStyle | undefined {
		return this.list.find(({ Name }) => Name === name);
	}

	/** The copies, and which style is the usual one. Nothing as long as nobody has changed anything. */
	toStored(): object | undefined {
		const copies = this.list.slice(builtIn.length);
		const { Name } = this.usual ?? {};
		return copies.length || Name !== USUAL ? { copies, usual: Name } : undefined;
	}

	read(stored: unknown): void {
		const { copies, usual } = (stored ?? {}) as { copies?: unknown; usual?: unknown };
		for (const copy of Array.isArray(copies) ? copies : []) {
			const style = tableStyleIn(copy);
			if (style && !this.find(style.Name)) this.list = [...this.list, style];
		}
		this.usual = this.find(usual) ?? this.usual;
		this.state = this.write();
	}

	/** Adds a copy under a name of its own. */
	duplicate({ UIName, Elements }: TableStyle): void {
		const number = this.list.length - builtIn.length + 1;
		this.list = [...this.list, { Name: `Custom${number}`, UIName: `${UIName} (${number})`, Elements }];
		this.state = this.write();
	}

	private write(): string {
		return JSON.stringify({ TableStyles: this.list });
	}
}
