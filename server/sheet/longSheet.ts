/** Makes the long sample: a sheet of 100,000 rows, the same every time. */

const ROWS = 100_000;
const goods = ['Rope', 'Lamp oil', 'Tar', 'Salted cod', 'Canvas', 'Coal', 'Tea', 'Oranges', 'Nails'];
const ships = ['Aurora', 'Kittiwake', 'Good Intent', 'Marigold', 'Petrel', 'Wanderer', 'Hesper'];

export function writeLongSheet(): string {
	const lines = ['# Cargo', 'Entry,Ship,Goods,Barrels,Price,Total'];
	// Starts at 1 because the row of column names is the first of the 100,000, so the entries end
	// at 99,999.
	for (let row = 1; row < ROWS; row++) {
		// Row 1 gets 38 barrels at 18 each, so its total is 684.
		const [barrels, price] = [1 + ((row * 37) % 90), 5 + ((row * 13) % 70)];
		lines.push([row, ships[row % 7], goods[row % 9], barrels, price, barrels * price].join(','));
	}
	return [...lines, '# Ships', 'Ship', ...ships].join('\n');
}
