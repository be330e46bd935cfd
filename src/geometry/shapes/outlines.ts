/**
 * How the shapes of the galleries look, group by group and in the order in which they are offered: data of SVG paths in a
 * square of 100 by 100. What isn't closed is a line on the shape and has no area. Where areas overlap there is a hole.
 */

import { arc, ellipse, rounded, star } from './pieces';

/**
 * Stands alone for several names and is also the start of longer paths. It ends in "Z", so
 * whatever is put behind it has to open with an "M" of its own. In `frame` the second path is
 * closed too and runs from 12 to 88, which leaves a border 12 wide; in
 * `flowchart-internal-storage` the lines behind it stay open and only cross the area.
 */
const rectangle = 'M0 0H100V100H0Z';
/**
 * Begins at the tip and comes back along the lower side. For "BasicShapes.isosceles-triangle"
 * `shapeOutline` asks `adjustedOutline` first, which draws the same path at its usual value of
 * 0.5, so a change here reaches "FlowChartShapes.flowchart-extract" but not that shape. To keep
 * the two alike, the path in adjustable.ts has to change as well.
 */
const triangle = 'M50 0L100 100H0Z';
/**
 * Its points are the middles of the four sides, so it touches every side of the square.
 * `flowchart-sort` puts "M0 50H100" behind it: a line from the left corner to the right one, which
 * stays open so that it cuts no hole.
 */
const diamond = 'M50 0L100 50L50 100L0 50Z';
/**
 * Angles grow clockwise with y pointing down, so 180 to 360 runs from (0, 15) over the top at (50,
 * 0) to (100, 15). The line then goes down to (100, 85), the second arc passes (50, 100) to (0,
 * 85), and "Z" closes the body. The last arc counts down from 180 to 0 and therefore sags through
 * (50, 30): it is the front rim of the lid. It stays open, as a closed one would overlap the body.
 * Centres at 15 and 85 with a radius of 15 make the ends touch 0 and 100.
 */
const cylinder = `M${arc(50, 15, 50, 15, 180, 360)}L${arc(50, 85, 50, 15, 0, 180)}ZM${arc(50, 15, 50, 15, 180, 0)}`;

/**
 * Group and key are joined with a dot into the name by which `shapeOutline` finds a path, and the
 * order of the keys becomes that of `shapeNames`. Names that adjustable.ts knows too are drawn
 * from there, but need their entry here to be listed. A new entry needs a label as well, and has
 * to reach all four sides to within 6 units, or the test of the outlines fails. Control points may
 * lie outside the square, as the -8 in `heart` does, since the curve doesn't reach them. Arcs may
 * pass 360: `round-callout` goes from 135 to 465 and leaves 30 degrees open for its tip.
 */
export const outlines: Readonly<Record<string, Readonly<Record<string, string>>>> = {
	BasicShapes: {
		rectangle,
		'round-rectangle': rounded(),
		quadrat: rectangle,
		'round-quadrat': rounded(),
		circle: ellipse(),
		ellipse: ellipse(),
		'circle-pie': `M50 50L${arc(50, 50, 50, 50, 0, 270)}Z`,
		'isosceles-triangle': triangle,
		'right-triangle': 'M0 0L100 100H0Z',
		trapezoid: 'M25 0H75L100 100H0Z',
		diamond,
		parallelogram: 'M25 0H100L75 100H0Z',
		pentagon: 'M50 0L100 38L81 100H19L0 38Z',
		hexagon: 'M25 0H75L100 50L75 100H25L0 50Z',
		octagon: 'M29 0H71L100 29V71L71 100H29L0 71V29Z',
		cross: 'M25 0H75V25H100V75H75V100H25V75H0V25H25Z',
		ring: ellipse() + ellipse(50, 50, 25),
		'block-arc': `M${arc(50, 100, 50, 100, 180, 360)}L${arc(50, 100, 25, 50, 360, 180)}Z`,
		can: cylinder,
		cube: 'M0 25L25 0H100V75L75 100H0ZM0 25H75V100M75 25L100 0',
		paper: 'M0 0H100V80L80 100H0ZM100 80H80V100',
		frame: `${rectangle}M12 12H88V88H12Z`,
	},
	SymbolShapes: {
		smiley: `${ellipse()}${ellipse(33, 36, 5)}${ellipse(67, 36, 5)}M${arc(50, 50, 28, 28, 150, 30)}`,
		sun: `${star(8, 0.72)}M${arc(50, 50, 25, 25, 0, 360)}`,
		moon: 'M100 0C45 0 0 22 0 50S45 100 100 100C70 88 55 70 55 50S70 12 100 0Z',
		lightning: 'M40 0L60 28L51 32L77 56L68 60L100 100L47 69L57 64L23 46L36 39L0 18Z',
		heart: 'M50 22C42 -8 0 -8 0 29C0 58 38 76 50 100C62 76 100 58 100 29C100 -8 58 -8 50 22Z',
		flower: 'M35 35C15 -12 85 -12 65 35C112 15 112 85 65 65C85 112 15 112 35 65C-12 85 -12 15 35 35Z',
		cloud:
			'M25 85C5 90 -5 65 10 55C-5 35 10 15 30 22C38 0 62 0 70 18C92 12 105 35 92 52C108 70 92 92 72 84C62 103 36 103 25 85Z',
		forbidden: `${ellipse()}M${arc(50, 50, 35, 35, 60, 210)}ZM${arc(50, 50, 35, 35, 240, 390)}Z`,
	},
	ArrowShapes: {
		'left-arrow': 'M100 25H40V0L0 50L40 100V75H100Z',
		'right-arrow': 'M0 25H60V0L100 50L60 100V75H0Z',
		'up-arrow': 'M25 100V40H0L50 0L100 40H75V100Z',
		'down-arrow': 'M25 0V60H0L50 100L100 60H75V0Z',
		'left-right-arrow': 'M0 50L25 0V25H75V0L100 50L75 100V75H25V100Z',
		'up-down-arrow': 'M50 0L100 25H75V75H100L50 100L0 75H25V25H0Z',
		'up-right-arrow': 'M25 0L50 25H35V65H75V50L100 75L75 100V85H15V25H0Z',
		'up-right-down-arrow': 'M25 0L50 25H35V42H75V25L100 50L75 75V58H35V75H50L25 100L0 75H15V25H0Z',
		'quad-arrow':
			'M0 50L20 30V42H42V20H30L50 0L70 20H58V42H80V30L100 50L80 70V58H58V80H70L50 100L30 80H42V58H20V70Z',
		'corner-right-arrow': 'M0 100V50Q0 20 30 20H65V0L100 35L65 70V50H35Q30 50 30 55V100Z',
		'split-arrow': 'M42 100V38H20V50L0 25L20 0V12H80V0L100 25L80 50V38H58V100Z',
		'striped-right-arrow': 'M0 25H4V75H0ZM8 25H16V75H8ZM20 25H60V0L100 50L60 100V75H20Z',
		'notched-right-arrow': 'M0 25H60V0L100 50L60 100V75H0L15 50Z',
		'pentagon-right': 'M0 0H70L100 50L70 100H0Z',
		chevron: 'M0 0H70L100 50L70 100H0L30 50Z',
		'right-arrow-callout': 'M0 0H65V40H80V25L100 50L80 75V60H65V100H0Z',
		'left-arrow-callout': 'M100 0H35V40H20V25L0 50L20 75V60H35V100H100Z',
		'up-arrow-callout': 'M0 100V35H40V20H25L50 0L75 20H60V35H100V100Z',
		'down-arrow-callout': 'M0 0V65H40V80H25L50 100L75 80H60V65H100V0Z',
		'left-right-arrow-callout': 'M0 50L20 25V40H27V0H73V40H80V25L100 50L80 75V60H73V100H27V60H20V75Z',
		'up-down-arrow-callout': 'M50 0L75 20H60V27H100V73H60V80H75L50 100L25 80H40V73H0V27H40V20H25Z',
		'up-right-arrow-callout': 'M25 0L45 20H32V30H70V68H80V55L100 75L80 95V82H70V100H0V30H18V20H5Z',
		'quad-arrow-callout':
			'M0 50L15 35V44H25V25H44V15H35L50 0L65 15H56V25H75V44H85V35L100 50L85 65V56H75V75H56V85H65L50 100L35 85H44V75H25V56H15V65Z',
		'circular-arrow': `M${arc(45, 70, 45, 70, 180, 360)}H100L77 100L55 70H65L${arc(45, 70, 20, 45, 360, 180)}Z`,
		'split-round-arrow':
			'M42 100V60Q42 38 20 38V50L0 25L20 0V12Q42 12 50 26Q58 12 80 12V0L100 25L80 50V38Q58 38 58 60V100Z',
		's-sharped-arrow':
			'M0 75H30Q40 75 40 65V40Q40 13 67 13H75V0L100 25L75 50V37H70Q62 37 62 45V70Q62 100 32 100H0Z',
	},
	StarShapes: {
		star4: star(4, 0.38),
		star5: star(5, 0.382),
		star6: star(6, 0.577),
		star8: star(8, 0.765),
		star12: star(12, 0.8),
		star24: star(24, 0.85),
	},
	CalloutShapes: {
		'rectangular-callout': 'M0 0H100V75H42L20 100L17 75H0Z',
		'round-rectangular-callout':
			'M12 0H88Q100 0 100 12V63Q100 75 88 75H42L20 100L17 75H12Q0 75 0 63V12Q0 0 12 0Z',
		'round-callout': `M20 100L${arc(50, 38, 50, 38, 135, 465)}Z`,
		'cloud-callout': `M25 64C5 68 -5 49 10 41C-5 26 10 11 30 17C38 0 62 0 70 14C92 9 105 26 92 39C108 53 92 69 72 63C62 77 36 77 25 64Z${ellipse(22, 83, 7, 5)}${ellipse(10, 95, 5, 4)}`,
		'line-callout-1': 'M25 0H100V70H25ZM25 20L0 100',
		'line-callout-2': 'M25 0H100V70H25ZM25 20H15L0 100',
		'line-callout-3': 'M25 0H100V70H25ZM25 20H10V60L0 100',
	},
	FlowChartShapes: {
		'flowchart-process': rectangle,
		'flowchart-alternate-process': rounded(),
		'flowchart-decision': diamond,
		'flowchart-data': 'M20 0H100L80 100H0Z',
		'flowchart-predefined-process': `${rectangle}M12 0V100M88 0V100`,
		'flowchart-internal-storage': `${rectangle}M15 0V100M0 15H100`,
		'flowchart-document': 'M0 0H100V82C50 82 50 114 0 92Z',
		'flowchart-multidocument': 'M0 20H80V88C40 88 40 112 0 95ZM10 20V10H90V80H80V20ZM20 10V0H100V70H90V10Z',
		'flowchart-terminator': `M${arc(75, 50, 25, 50, -90, 90)}L${arc(25, 50, 25, 50, 90, 270)}Z`,
		'flowchart-preparation': 'M20 0H80L100 50L80 100H20L0 50Z',
		'flowchart-manual-input': 'M0 20L100 0V100H0Z',
		'flowchart-manual-operation': 'M0 0H100L80 100H20Z',
		'flowchart-connector': ellipse(),
		'flowchart-off-page-connector': 'M0 0H100V80L50 100L0 80Z',
		'flowchart-card': 'M20 0H100V100H0V20Z',
		'flowchart-punched-tape': 'M0 10C15 25 35 25 50 10S85 -5 100 10V90C85 75 65 75 50 90S15 105 0 90Z',
		'flowchart-summing-junction': `${ellipse()}M14.6 14.6L85.4 85.4M85.4 14.6L14.6 85.4`,
		'flowchart-or': `${ellipse()}M50 0V100M0 50H100`,
		'flowchart-collate': 'M0 0H100L0 100H100Z',
		'flowchart-sort': `${diamond}M0 50H100`,
		'flowchart-extract': triangle,
		'flowchart-merge': 'M0 0H100L50 100Z',
		'flowchart-stored-data': `M${arc(100, 50, 17, 50, 270, 90)}L${arc(17, 50, 17, 50, 90, 270)}Z`,
		'flowchart-delay': `M0 0L${arc(50, 50, 50, 50, -90, 90)}L0 100Z`,
		'flowchart-sequential-access': `M${arc(50, 50, 50, 50, 90, 405)}H100V100Z`,
		'flowchart-magnetic-disk': cylinder,
		'flowchart-direct-access-storage': `M${arc(85, 50, 15, 50, -90, 90)}L${arc(15, 50, 15, 50, 90, 270)}ZM${arc(85, 50, 15, 50, 270, 90)}`,
		'flowchart-display': `M0 50L17 0L${arc(83, 50, 17, 50, -90, 90)}L17 100Z`,
	},
};
