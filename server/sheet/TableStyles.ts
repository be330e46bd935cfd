/** The styles that the tables of a document can have: a few looks, each in the colours of the palette, and copies. */

import type { TableStyle } from '../../src/protocol/tableStyles';
import { shadesOf } from '../text/colours';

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

export class TableStyles {
	private list = builtIn;
	/** Of tables for which none was chosen. */
	usual = this.find('TableStyleMedium2');
	/** As clients are told of them. */
	state = this.write();

	find(name: unknown): TableStyle | undefined {
		return this.list.find(({ Name }) => Name === name);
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
