/*
 * Shows the components that present things rather than ask for them: text, alerts, avatars,
 * badges, chips, tabs, lists, tables, progress and a snackbar. Nearly all samples are fixed markup
 * with made-up content. Three pieces of state keep the tabs, the pagination and the snackbar
 * working, and none of them depends on another. The gallery finds the component through its
 * default export and the name of its file, so #display opens it and #display:rtl shows it from
 * right to left.
 */
import { useState } from "react";
import { Accordion } from "../../core/accordion";
import { Alert } from "../../core/alert";
import { Avatar } from "../../core/avatar";
import { Badge, StyledBadge } from "../../core/badge";
import { Box } from "../../core/box";
import { Button } from "../../core/button";
import { CardActionArea } from "../../core/card_action_area";
import { CardHeader } from "../../core/card_header";
import { Chip } from "../../core/chip";
import { IconButton } from "../../core/icon_button";
import { LinearProgress } from "../../core/linear_progress";
import { Link } from "../../core/link";
import { List, ListItem, ListItemText, ListSubheader } from "../../core/list";
import { Pagination } from "../../core/pagination";
import { Skeleton } from "../../core/skeleton";
import { Snackbar } from "../../core/snackbar";
import { Stepper } from "../../core/stepper";
import { Table, TableCell } from "../../core/table";
import { Tab, Tabs } from "../../core/tabs";
import { Typography, type TypographyProps } from "../../core/typography";
import { Draft } from "../../icons/draft";
import { Messages } from "../../icons/messages";
import { More } from "../../icons/more";
import { Notifications } from "../../icons/notifications";
import { States } from "../states";

/**
 * Each entry is the React key, the variant and the first word of its sample, so none may occur
 * twice. The type checks that an entry is a valid variant, not that the list is complete: a new
 * variant of Typography has to be added here by hand to be seen.
 */
const variants: TypographyProps["variant"][] = [
  "h1",
  "h4",
  "h5",
  "h6",
  "subtitle1",
  "subtitle2",
  "body1",
  "body2",
  "caption",
  "button",
];
/**
 * One small drawing stands in for every photo, so the avatars need no network. The # of each color
 * is written %23, because a bare # in a URL starts the fragment and would cut the drawing off
 * there. It has a viewBox but no size of its own, so it scales to whatever avatar holds it; the
 * circle is half as wide as the square.
 */
const picture =
  "data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 4 4'%3E%3Cpath fill='%23f4e796' d='M0 0h4v4H0z'/%3E%3Ccircle cx='2' cy='2' r='1' fill='%23f5b512'/%3E%3C/svg%3E";

/**
 * Samples are grouped by the component they show, and `of` names that component. To add a state,
 * put another sample into the group; state is needed only when a sample has to react to a press.
 */
export default function Display() {
  // Has to equal the value of one of the Tabs below, "journal" or "activities". No panel hangs on
  // it, so choosing a tab changes the tab bar and nothing else.
  const [tab, setTab] = useState("journal");
  // Page 4 of 12 leaves pages on both sides, so the control can be tried in either direction from
  // the start.
  const [page, setPage] = useState(4);
  // Save sets it, and the Snackbar clears it through onClose, with 4000 ms given as the time to
  // hide by itself. A press while the message is open sets true to true, which changes no state.
  // Without the reset in onClose, the message could not be shown a second time.
  const [isSaved, setSaved] = useState(false);

  // Handlers that return undefined are there because the samples with a close, delete or press
  // action need one; the sample stays where it is when pressed. Pairs that look alike differ in
  // one thing: the badge counts 4 and 1000 compare a short with a long number, and LinearProgress
  // comes with a value of 60 and with none. The fixed widths of 300 make the long name in the list
  // compete with the button beside it. In the table, index + 3 gives the rows 3 and 4 posts.
  return (
    <>
      <States of="Typography">
        <div>
          {variants.map((variant) => (
            <Typography key={variant} variant={variant} component="div">
              {variant}: How does a bean grow?
            </Typography>
          ))}
        </div>
      </States>
      <States of="Alert">
        <div style={{ display: "grid", gap: 8, width: "100%" }}>
          <Alert
            severity="error"
            action={
              <Button variant="contained" color="error" size="small">
                Review
              </Button>
            }
          >
            3 unapproved posts
          </Alert>
          <Alert severity="success">Approved</Alert>
          <Alert severity="info" onClose={() => undefined} closeText="Close">
            View your saved activity
          </Alert>
          <Alert severity="warning">Some data not displayed</Alert>
          <Alert severity="warning" variant="filled">
            Select a shorter date range to view complete results.
          </Alert>
          <Alert severity="success" variant="filled">
            Report Copied!
          </Alert>
        </div>
      </States>
      <States of="Avatar">
        <Avatar src={picture} label="Felix Marchetti" />
        <Avatar src={picture} label="Rosa" blocked />
        <Avatar src={picture} label="Room 12" variant="rounded" bordered size={56} />
        <Avatar>FM</Avatar>
      </States>
      <States of="Badge, StyledBadge">
        <Badge badgeContent={4} />
        <Badge badgeContent={1000} />
        <Badge badgeContent={12} color="primary" />
        <Badge badgeContent={2}>
          <Messages />
        </Badge>
        <Badge variant="dot">
          <Avatar src={picture} label="Felix" imageOnly />
        </Badge>
        <StyledBadge badgeContent={12}>
          <Notifications size={40} />
        </StyledBadge>
      </States>
      <States of="Chip">
        <Chip label="Draft" tone="draft" icon={<Draft size={16} />} />
        <Chip label="Pending Approval" tone="waiting" />
        <Chip label="Published to Blog" tone="done" />
        <Chip label="Private (Teachers Only)" />
        <Chip label="Assigned" tone="info" size="small" />
        <Chip label="Hana Sato" onDelete={() => undefined} deleteLabel="Remove Hana Sato" />
        <Chip label="Press me" onClick={() => undefined} />
      </States>
      <States of="Tabs">
        <div>
          <Tabs value={tab} onChange={setTab} aria-label="Class">
            <Tab value="journal" label="Journal" />
            <Tab value="activities" label="Activities" />
          </Tabs>
        </div>
      </States>
      <States of="CardHeader, CardActionArea, List">
        <div style={{ width: 300 }}>
          <CardHeader
            avatar={<Avatar src={picture} label="Felix" />}
            title="Felix Marchetti"
            subheader="14 posts"
            action={
              <IconButton aria-label="More Options">
                <More />
              </IconButton>
            }
          />
          <CardActionArea onClick={() => undefined}>
            First we put the bean in a jar with wet paper.
          </CardActionArea>
          <Link href="/">See Translation</Link>
        </div>
        <div style={{ width: 300 }}>
          <List>
            <ListSubheader>Students</ListSubheader>
            <ListItem selected onClick={() => undefined}>
              <Avatar src={picture} label="Class" imageOnly />
              <ListItemText primary="Class Journal" secondary="287 posts" />
            </ListItem>
            <ListItem
              onClick={() => undefined}
              secondaryAction={
                <IconButton aria-label="More Options">
                  <More />
                </IconButton>
              }
            >
              <Avatar imageOnly>AO</Avatar>
              <ListItemText primary="Amara Okonkwo-Featherstone of Willowbrook" secondary="9 posts" />
            </ListItem>
          </List>
        </div>
      </States>
      <States of="Table">
        <div style={{ width: "100%" }}>
          <Table>
            <thead>
              <tr>
                <TableCell component="th">Student</TableCell>
                <TableCell component="th" align="right">
                  Posts
                </TableCell>
              </tr>
            </thead>
            <tbody>
              {["Chloe Baker", "Dylan Nguyen"].map((name, index) => (
                <tr key={name}>
                  <TableCell>{name}</TableCell>
                  <TableCell align="right">{index + 3}</TableCell>
                </tr>
              ))}
            </tbody>
          </Table>
        </div>
      </States>
      <States of="Pagination, Stepper, Accordion">
        <Pagination count={12} page={page} onChange={setPage} aria-label="Pages" />
        <Stepper steps={["Get template", "Edit", "Upload", "Preview & Confirm"]} activeStep={1} />
        <Accordion summary="How does a bean grow?">It needs water, light and time.</Accordion>
      </States>
      <States of="Skeleton, LinearProgress">
        <Box gap={1} alignItems="center" width={260}>
          <Skeleton variant="circle" width={40} height={40} />
          <Box flexDirection="column" flexGrow={1}>
            <Skeleton width="80%" />
            <Skeleton width="50%" />
          </Box>
        </Box>
        <Skeleton variant="rect" width={80} height={60} />
        <div style={{ width: 200 }}>
          <LinearProgress value={60} aria-label="Uploading" />
          <br />
          <LinearProgress aria-label="Processing" />
        </div>
      </States>
      <States of="Snackbar">
        <Button variant="outlined" onClick={() => setSaved(true)}>
          Save
        </Button>
        <Snackbar
          open={isSaved}
          autoHideDuration={4000}
          onClose={() => setSaved(false)}
          message="Download processing..."
          anchorOrigin={{ vertical: "bottom", horizontal: "left" }}
        />
      </States>
    </>
  );
}
