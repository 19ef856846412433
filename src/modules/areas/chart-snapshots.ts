// Charts as static markup.
import "components/slides/block/chart/snapshot";
